/*
 * Draws the alarm about stuck passengers in three places: a menu in the top bar, a bar on the
 * desk's page and a notice above whatever covers the top bar. All of them take their rows from
 * `counters.danger` and add the minutes since the last message, so they have to be drawn again
 * when the counters change. The notice listens for that itself, while the menu and the bar just
 * return a template for their caller to draw.
 */
import { html, nothing, render } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { layerClosed } from '#lib/dialog/layer.ts'
import { showNotice } from '#lib/dialog/notice.ts'
import { icon } from '#lib/text/icon.ts'
import { Visit } from '#lib/visit.ts'
import { dispatcher } from '../desk.ts'
import { counters, countersChanged, minutesSinceMessage } from './counters.ts'
import { type Stuck, stuckTime } from './rules.ts'

/**
 * `time` is as old as the last message: 10 minutes sent and 3 passed since give 13. Without
 * `Number`, a time that came as the text "10" would be joined to 103.
 */
const row =
  (look: string) =>
  ({ id, num, time, address }: Stuck) =>
    html`<button type="button" class="alarm-row ${look}" @click=${() => dispatcher.edit(id)}>
    ${icon('fas fa-triangle-exclamation')}
    <b>№ ${num} </b>
    <b class="alarm-time">${stuckTime(Number(time) + minutesSinceMessage())}</b>
    <small class="alarm-address">${address}</small>
  </button>`

/**
 * Keyed by id, so that a row keeps its own button when another one leaves the list.
 */
const rows = (look = '') => repeat(counters.danger, ({ id }) => String(id), row(look))

/** In the top bar, on every page. */
export function alarmMenu() {
  const { length } = counters.danger
  if (!length) return nothing
  return html`<div class="dropdown danger-request" id="danger-request">
    <button
      type="button"
      class="alarm-toggle"
      data-toggle="dropdown"
      aria-haspopup="menu"
      aria-expanded="false"
      title="Застревания"
      aria-label="Застревания: ${length}"
    >
      ${icon('fas fa-radiation alarm-icon desk-flash')}<span class="badge">${length}</span>
    </button>
    <div class="dropdown-menu">
      <h2 class="dropdown-header">Застервания!</h2>
      <div class="alarm-list">${rows('dropdown-item')}</div>
    </div>
  </div>`
}

/** Across the desk's own page, so that nobody has to open a menu to see who is stuck. */
export const alarmBar = () =>
  counters.danger.length
    ? html`<section class="alarm-bar" aria-label="Застревания">
        <h3 role="alert">${icon('fas fa-radiation')} Люди в лифте</h3>
        <div class="alarm-list">${rows()}</div>
      </section>`
    : nothing

/**
 * Looks at what lies on top at the middle of the alarm button: at x 100 and width 40 that is x
 * 120. Without a button there is nothing to cover, so the answer is false. If the point is outside
 * the window the stack is empty and the button counts as covered.
 */
function isCovered(): boolean {
  const toggle = document.querySelector('.alarm-toggle')
  if (!toggle) return false
  const { x, y, width, height } = toggle.getBoundingClientRect()
  const stack = document.elementsFromPoint(x + width / 2, y + height / 2)
  // The start-up overlay lifts by itself.
  return !toggle.contains(stack.find((element) => !element.closest('.loader-overlay')) ?? null)
}

/**
 * The visit of the notice last shown; while it is alive no second notice opens.
 */
let notice: Visit | undefined

/** Shows a new alarm above a dialog or a full-screen list that covers the top bar. Leaves the focus alone. */
export function showCoveredAlarm(): void {
  if (notice?.alive || !isCovered()) return
  // Both subscriptions below are tied to this visit, which ends with the notice.
  const visit = new Visit()
  notice = visit
  const content = document.createElement('div')
  const { close } = showNotice({
    div: html`${content}`,
    className: 'alarm-notice',
    onClose: () => visit.end(),
  })
  // Closes the notice once the last row is gone. The first call has to be made by hand, as the
  // signal reports only later changes.
  const draw = () => (counters.danger.length ? render(alarmBar(), content) : close())
  countersChanged.on(draw, visit)
  layerClosed.on(() => isCovered() || close(), visit)
  draw()
}

/** The icon swells and turns for a moment with each message. */
export function swellAlarmIcon(): void {
  const sign = document.querySelector('.alarm-icon')
  // Asks for this animation by its id, since the icon may have others running. With the delay it
  // lasts 3 seconds, and messages within that time do not start it again.
  const isSwelling = sign?.getAnimations().some(({ id }) => id === 'swell')
  if (isSwelling || matchMedia('(prefers-reduced-motion: reduce)').matches) return
  sign?.animate(
    { scale: [1, 2, 2, 1], rotate: ['0turn', '2turn'] },
    { id: 'swell', delay: 1000, duration: 2000 },
  )
}
