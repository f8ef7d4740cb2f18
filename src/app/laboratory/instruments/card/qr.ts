/*
 * Makes the tab with the instrument's QR code. Clicking downloads the code, while hovering or
 * showing the tab asks for a preview, which is drawn both beside the tab's title and in its
 * content. The preview's state lives outside the function, by card, because the tab is built again
 * on each redraw and would otherwise lose it.
 */
import { html } from 'lit-html'
import { panel } from '#lib/page/panel.ts'
import { failedState, loadingState } from '#lib/page/states.ts'
import type { Card, RecordTab } from '#lib/record/record-page.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { post, quietly } from '#lib/server/request.ts'
import { type Instrument, measuring } from '../record.ts'

const path = `${measuring}/qr`

/** The picture of each open card, from the moment it was asked for. */
const previews = new WeakMap<Card<Instrument>, { src?: string; failed?: boolean }>()

/** A click on the tab downloads the code, the pointer over it shows a preview. */
export function qrTab({ id }: Instrument, card: Card<Instrument>): RecordTab {
  const fetchCode = () => download(withQuery(path, { id }))

  async function loadPreview(): Promise<void> {
    // Set before the request, so that a second hover finds the entry and does not ask again. The
    // empty entry means "still loading".
    previews.set(card, {})
    const reply = await quietly(post<{ src?: string }>(path, { id, tp: 'preview' }, { visit: card.visit }))
    // A failed request and a reply without a picture both count as failure. The entry stays, so
    // hovering won't repeat the request; the retry in the failed state calls `loadPreview`
    // directly.
    previews.set(card, { src: reply?.src, failed: !reply?.src })
    card.redraw()
  }

  const preview = () => previews.has(card) || loadPreview()

  function hover({ currentTarget }: Event): void {
    preview()
    if (!(currentTarget instanceof HTMLElement)) return
    // Places the preview at the tab's lower right corner in window coordinates: a tab ending at
    // 640 by 48 gives left 640px and top 48px.
    const { right, bottom } = currentTarget.getBoundingClientRect()
    Object.assign(currentTarget.querySelector<HTMLElement>('.qr-hover')!.style, {
      left: `${right}px`,
      top: `${bottom}px`,
    })
  }

  const { src, failed } = previews.get(card) ?? {}
  const waiting = failed ? failedState('Не удалось получить QR код', loadPreview) : loadingState
  const picture = src ? html`<img class="qr-picture" src=${src} alt="QR Код" />` : waiting
  return {
    id: 'list-qr',
    atEnd: true,
    icon: 'fas fa-qrcode',
    title: html`QR<span class="qr-hover" aria-hidden="true">${picture}</span>`,
    tip: 'Скачать QR код',
    clicked: fetchCode,
    hovered: hover,
    show: preview,
    content: panel('QR Код', picture),
  }
}
