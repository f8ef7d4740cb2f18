/*
 * Assembles the lift desk's page: request lists, two inboxes and a map as tabs, with an offline
 * warning and the alarm above them. Entering starts the top bar and ties the page's own counters
 * to the same shared `counters`, so both show the same numbers.
 */
import { html, render } from 'lit-html'
import { countBadge } from '#app/desks/look.ts'
import { warnWhileOffline } from '#app/desks/offline.ts'
import { embed, loadedLater } from '#lib/page/embed.ts'
import type { Page } from '#lib/page/page.ts'
import { dispatcher } from './desk.ts'
import { appeals, staffReplies } from './inboxes/lists.ts'
import { alarmBar } from './live/alarm.ts'
import { counters, countersChanged } from './live/counters.ts'
import { startTopBar } from './live/top-bar.ts'

/**
 * The map's code is imported only when the loader asks for it.
 */
const map = loadedLater('requestMap', async () => (await import('./map/map.ts')).default)

function drawCounters(page: HTMLElement): void {
  // Each place must already be on the page: the alarm's comes from `view`, the two counts from the
  // tab titles.
  const draw = (place: string, content: unknown) => render(content, page.querySelector<HTMLElement>(place)!)
  draw('.desk-alarm', alarmBar())
  draw('.appeals-count', countBadge('RequestsFromApi', counters.fromApi))
  draw('.replies-count', countBadge('RequestsFromStaff', counters.fromStaff))
}

export default {
  view: () => html`<div class="desk-offline"></div><div class="desk-alarm"></div>`,
  tabs: [
    dispatcher.tab('work'),
    dispatcher.tab('plane'),
    dispatcher.tab('finished'),
    dispatcher.tab('all'),
    appeals.tab(html`Обращения <span class="appeals-count"></span>`, { id: 'list-fromAPI' }),
    staffReplies.tab(html`Ответы сотрудников <span class="replies-count"></span>`, { id: 'list-fromStaff' }),
    { id: 'list-map', title: 'Карта', view: (visit) => html`${embed(map, visit)}` },
  ],
  enter(visit, page) {
    startTopBar()
    countersChanged.on(() => drawCounters(page), visit)
    // The listener hears only later changes, so the present numbers are drawn at once.
    drawCounters(page)
    warnWhileOffline(page.querySelector('.desk-offline')!, visit)
    dispatcher.follow(visit)
  },
} satisfies Page
