import { html, nothing, render } from 'lit-html'
import { channelChanged, isChannelOpen } from '#lib/server/push/push.ts'
import { icon } from '#lib/text/icon.ts'
import type { Visit } from '#lib/visit.ts'

/** Milliseconds for the channel to open with the page, or to reopen after a short loss. */
const gracePeriod = 5000

const warning = html`<div class="alert alert-warning py-2 mb-2" role="alert">
  ${icon('fas fa-tower-broadcast')} <b>Нет связи с сервером.</b> Новые заявки не появляются, а показанные могли
  измениться. Список обновится, когда связь вернётся.
</div>`

/** Without pushes a desk looks as if nothing happened, so it warns when the channel is down. */
export function warnWhileOffline(place: HTMLElement, visit: Visit): void {
  const draw = () => render(isChannelOpen() ? nothing : warning, place)
  visit.after(gracePeriod, draw)
  channelChanged.on((isOpen) => (isOpen ? draw() : visit.after(gracePeriod, draw)), visit)
}
