/*
 * Shows the dispatcher's journal in three tabs, with a count of current requests on the first. The
 * count lives in the module: a push stores and draws it, and entering the page draws the stored
 * value again.
 */
import { html, render } from 'lit-html'
import { countBadge } from '#app/desks/look.ts'
import { warnWhileOffline } from '#app/desks/offline.ts'
import { ChangeTitle } from '#lib/page/header.ts'
import type { Page } from '#lib/page/page.ts'
import { whenPushed } from '#lib/server/push/push.ts'
import { dispatcher } from './desk.ts'

let openCount = 0

function drawCount(): void {
  // The element is missing while another page is shown; the number is then only stored.
  const place = document.querySelector<HTMLElement>('.intercom-count')
  if (place) render(countBadge('actualIntercomRequests', openCount, 'text-bg-secondary'), place)
}

// From the first visit on, so that the count is current at the next one.
whenPushed<{ actual: number }>('dispatcher_intercom_info', ({ actual }) => {
  openCount = Number(actual)
  drawCount()
})

export default {
  title: 'Журнал диспетчера: Домофоны',
  description: 'Журнал принятых и выполненных заявок',
  view: () => html`<div class="desk-offline"></div>`,
  tabs: [
    dispatcher.tab('work', html`Текущие <span class="intercom-count"></span>`),
    dispatcher.tab('finished'),
    dispatcher.tab('all'),
  ],
  enter(visit, page) {
    ChangeTitle({ a: 'Заявки' }, visit)
    // Without this the badge would stay empty until the next push.
    drawCount()
    warnWhileOffline(page.querySelector('.desk-offline')!, visit)
    dispatcher.follow(visit)
  },
} satisfies Page
