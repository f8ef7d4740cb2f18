import { html, nothing, render } from 'lit-html'
import './dashboard.css'
import { badgeChange } from '../../lib/data/badges.ts'
import { indicatorsArrived, takeIndicators } from '../../lib/data/informer.ts'
import { data, settingsTaken } from '../../lib/data/settings.ts'
import type { Page } from '../../lib/page/page.ts'
import { post, RequestFailure } from '../../lib/server/request.ts'
import { session } from '../../lib/session/session.ts'
import type { Visit } from '../../lib/visit.ts'
import { type StartIndicators, type Tile, tilesOf } from './tiles.ts'

const tile = ({ ids, caption, value, icon, hint, opens }: Tile) => html`<a
  class="counter-tile"
  id=${ids.tile ?? nothing}
  href=${opens ?? nothing}
>
  <i class="${icon} fa-fw" id=${ids.icon ?? nothing} title=${hint || nothing} aria-hidden="true"></i>
  <span class="counter-value" id=${ids.value ?? nothing}>${value}</span>
  <span class="counter-caption">${caption}</span>
  ${hint ? html`<span class="visually-hidden">${hint}</span>` : nothing}
</a>`

const systemMessage = (text?: string) =>
  text ? html`<div class="alert alert-danger"><h2>${text}</h2></div>` : nothing

/** Shows the counters and follows later polls; a 403 removes them. */
async function showIndicators(visit: Visit, page: HTMLElement): Promise<void> {
  const tiles = page.querySelector<HTMLElement>('.counter-tiles')!
  const message = page.querySelector<HTMLElement>('#DashSysMess')!

  let counted: StartIndicators = {}

  function draw(indicators: StartIndicators = {}) {
    counted = { ...counted, ...indicators }
    const system = { ...data.sets.system }
    system.DASHBOARD_MESSAGE = indicators.dashboard_message ?? system.DASHBOARD_MESSAGE
    data.sets.system = system
    render(tilesOf(counted).map(tile), tiles)
    render(systemMessage(system.DASHBOARD_MESSAGE), message)
    if (indicators.nullplan !== undefined) badgeChange('req_task', indicators.nullplan)
    if (indicators.for_sign !== undefined) badgeChange('req_protocols', indicators.for_sign)
  }

  draw()
  settingsTaken.on(() => draw(), visit)
  indicatorsArrived.on(draw, visit)
  try {
    takeIndicators(await post<StartIndicators>('dashboard/data/indicators', {}, { visit }))
  } catch (failure) {
    if (!(failure instanceof RequestFailure) || failure.status !== 403) throw failure
    tiles.remove()
  }
}

export default {
  title: 'Главная панель',
  icon: 'fas fa-tachometer-alt',
  view: () => html`<div id="DashSysMess"></div>
    <p class="greeting">Здравствуйте, ${session.user.name}!</p>
    <div class="counter-tiles"></div>`,
  enter: showIndicators,
} satisfies Page
