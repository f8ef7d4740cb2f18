/*
 * Puts the lift desk's counters, alarm menu, appeals button and a sign for blocked sound into the
 * frame around the pages. The views read the shared `counters` when they are drawn, so a change
 * needs only a redraw of the frame. An arriving message takes a second path, `announce`, which
 * plays sounds and brings up the alarm. `startTopBar` connects both paths once.
 */
import { html, nothing } from 'lit-html'
import { countBadge } from '#app/desks/look.ts'
import { play } from '#layout/services/sounds.ts'
import { badgeChange } from '#lib/data/badges.ts'
import { addToFrame, redrawFrame } from '#lib/page/frame.ts'
import { showTab } from '#lib/page/tabs.ts'
import { openLinkFunc } from '#lib/routes.ts'
import { renewWhenSilent } from '#lib/server/push/push.ts'
import { icon } from '#lib/text/icon.ts'
import { alarmMenu, showCoveredAlarm, swellAlarmIcon } from './alarm.ts'
import { counters, countersArrived, countersChanged } from './counters.ts'
import { newlyStuck, noCounters, type Sound, type Stuck, soundsOf } from './rules.ts'

const counter = (title: string, sign: string, badge: string, count: number) =>
  html`<span class="desk-counter" title=${title} role="img" aria-label="${title}: ${count}">${icon(sign)}${countBadge(badge, count)}</span>`

const requestCounters = () =>
  html`<div class="desk-counters">
    ${counter('Заявок не передано', 'fas fa-bullhorn', 'notSendRequests', counters.notSend)}
    ${counter('В работе', 'fas fa-cog', 'actualRequests', counters.actual)}
    ${counter('Плановые', 'far fa-calendar text-danger', 'plannerRequests', counters.planner)}
  </div>`

/**
 * Relies on the desk's page giving its appeals tab the id `list-fromAPI`; the tab is shown from
 * the callback because the user may be on another page.
 */
const openAppeals = () =>
  openLinkFunc('maintenance/dispatcher', {}, () =>
    showTab(document.querySelector('.nav-tabs [data-id="list-fromAPI"]')!),
  )

const appealsButton = () =>
  counters.fromApi > 0
    ? html`<button
        type="button"
        class="btn btn-icon desk-appeals"
        id="RequestsFromApi"
        title="Новые обращения"
        aria-label="Новые обращения: ${counters.fromApi}"
        @click=${openAppeals}
      >
        ${icon('fas fa-comment-dots text-danger desk-flash')}${countBadge('RequestsFromApi', counters.fromApi)}
      </button>`
    : nothing

const mutedText = 'Браузер не даёт включить звук: нажмите в любом месте страницы'

let isMuted = false

const mutedSign = () =>
  isMuted
    ? html`<span class="text-danger desk-flash" role="img" title=${mutedText} aria-label=${mutedText}>${icon('fas fa-volume-xmark')}</span>`
    : nothing

function setMuted(muted: boolean): void {
  // Each click and key press calls this with false, so without the check each of them would redraw
  // the frame.
  if (muted === isMuted) return
  isMuted = muted
  redrawFrame()
}

/**
 * A falsy result of `play` turns the muted sign on, and a later sound that does play takes it
 * away.
 */
const sound = async (name: Sound) => setMuted(!(await play(name)))

/**
 * `shownBefore` holds the alarm rows from before the message. Comparing with the rows after it
 * would find nobody newly stuck, and neither the siren nor the covered alarm would come.
 */
function announce(shownBefore: Stuck[]): void {
  badgeChange('mt_requests', counters.actual)
  soundsOf(counters, shownBefore).forEach(sound)
  swellAlarmIcon()
  if (newlyStuck(shownBefore, counters.danger).length) showCoveredAlarm()
}

const maxSilence = 3 * 60_000

let isStarted = false

/** Adds the desk's counters and its alarm to the top bar of every page, from the first visit to the desk on. */
export function startTopBar(): void {
  // The desk's page calls this on each visit and the request form does too; a second run would add
  // every view and listener twice.
  if (isStarted) return
  isStarted = true
  renewWhenSilent(maxSilence)
  addToFrame({ place: 'counters', view: requestCounters })
  addToFrame({ place: 'counters', view: alarmMenu })
  addToFrame({ place: 'tools', order: 100, view: appealsButton })
  addToFrame({ place: 'status', view: mutedSign })
  // A reloaded page may play sounds only after the first click or key.
  for (const gesture of ['click', 'keydown']) document.addEventListener(gesture, () => setMuted(false))
  countersChanged.on(redrawFrame)
  countersArrived.on(announce)
  // A different object than `noCounters` means that counters came before the listeners were set.
  // They are announced against an empty alarm, so everyone in `danger` counts as newly stuck.
  if (counters !== noCounters) announce([])
}
