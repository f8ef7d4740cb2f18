import { html, nothing, render, type TemplateResult } from 'lit-html'
import type { Embeddable } from '#lib/page/embed.ts'
import { post, quietly } from '#lib/server/request.ts'

const tile = (id: string | typeof nothing, value: TemplateResult, caption = '') =>
  html`<div class="profile-tile widget-info" id=${id}><b>${value}</b><span>${caption}</span></div>`

/** A row of tiles that is drawn from one reply, and stays empty when the request fails. */
const tiles = <T>(id: string, load: () => Promise<T>, draw: (reply: T) => unknown): Embeddable => ({
  id,
  view: () => html`<div class="profile-tiles"></div>`,
  async enter(visit, element) {
    const reply = await visit.keep(quietly(load()))
    if (reply) render(draw(reply), element.querySelector<HTMLElement>('.profile-tiles')!)
  },
})

const captions = { today: 'Протоколов сегодня', month: 'За месяц', work: 'В работе', debt: 'Нет актов' }

export const counters = (uid: number) =>
  tiles(
    'counters',
    () => post('dashboard/data/indicators', { uid }),
    (counts) =>
      Object.entries(captions)
        .filter(([key]) => key in counts)
        .map(([key, caption]) =>
          tile(nothing, html`<span data-informer=${key}>${counts[key]}</span>`, caption),
        ),
  )

/** Roubles of the last period and of this one, what is expected on top, and the captions of the two periods. */
interface Pay {
  last?: number
  this?: number
  next?: number
  lm?: string
  tm?: string
}

const grouped = (amount: number) => Number(amount).toLocaleString()

const expected = (amount: number) =>
  html`<small class="text-success" title="Ожидается">+${grouped(amount)}</small>`

export const pay = tiles(
  'pay',
  () => post<Pay>('laboratory/zp', { action: 'my' }),
  ({ last = 0, this: current = 0, next = 0, lm, tm }) => [
    last > 0 ? tile('zp_last', html`${grouped(last)} ₽`, lm) : nothing,
    current > 0 || next > 0
      ? tile(
          'zp_this',
          html`${current > 0 ? `${grouped(current)} ₽ ` : nothing}${next > 0 ? expected(next) : nothing}`,
          tm,
        )
      : nothing,
  ],
)
