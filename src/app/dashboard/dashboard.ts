/*
 * Draws the start page: counter tiles on top, two columns of panels below. On entry the tiles are
 * shown at once, while the panels wait for the settings; the change of day is followed only once
 * they stand. The planner is made anew for each entry and handed to the calendar, so that a day
 * clicked there opens in the planner beside it.
 */
import { html, render } from 'lit-html'
import './dashboard.css'
import { indicatorsArrived } from '#lib/data/informer.ts'
import { data, settingsTaken } from '#lib/data/settings.ts'
import { pageInit } from '#lib/marked.ts'
import { tellOutdated } from '#lib/outdated.ts'
import type { Page } from '#lib/page/page.ts'
import { covers } from '#lib/session/session.ts'
import { toInput } from '#lib/text/dates.ts'
import type { Visit } from '#lib/visit.ts'
import { showCounters } from './counters.ts'
import { reqCalendar } from './panels/calendar.ts'
import { MyTasks, MyTime, News, UserDocs } from './panels/company.ts'
import { activeRequests, countPlanned, requestsPath } from './panels/desk.ts'
import { instruments, MeasMaintenance } from './panels/instruments.ts'
import { reqplane } from './panels/plan.ts'
import { DispatcherCalendar, EmergencyCalendar } from './panels/rosters.ts'

function showPanels(visit: Visit, page: HTMLElement): void {
  const plan = reqplane()
  // The desk's panel has a place only if the session covers its request path; spreading an empty
  // list leaves no gap.
  const desk = covers(requestsPath) ? [activeRequests] : []
  const columns = [
    [MyTasks, ...desk, DispatcherCalendar, News, plan, reqCalendar(plan)],
    [MyTime, UserDocs, EmergencyCalendar, MeasMaintenance, instruments],
  ]
  const place = page.querySelector<HTMLElement>('.start-columns')!
  render(
    columns.map((panels) => html`<div class="portlets">${panels.map((panel) => panel.view(visit))}</div>`),
    place,
  )
  pageInit(place)
  // Entering follows the rendering, because a panel looks up its own elements in the page.
  for (const panel of columns.flat()) panel.enter(visit, place)
  countPlanned(visit)
}

/** The panels load again with the first counters of a new day, because some show today. */
function followDays(visit: Visit): void {
  let day = toInput()
  indicatorsArrived.on(() => {
    if (day === toInput()) return
    // Stored before telling, so that later counters of the same day tell nothing.
    day = toInput()
    tellOutdated()
  }, visit)
}

/**
 * Gives true or a promise, and the await takes both. An object of settings without keys counts as
 * not loaded.
 */
const settingsKnown = (visit: Visit) =>
  Object.keys(data.sets).length > 0 || new Promise((taken) => settingsTaken.on(taken, visit))

export default {
  title: 'Главная панель',
  icon: 'fas fa-tachometer-alt',
  view: () => html`<div id="DashSysMess"></div>
    <div class="counter-tiles"></div>
    <div class="start-columns"></div>`,
  async enter(visit, page) {
    showCounters(visit, page)
    // The prefix of inventory numbers is a setting, which may still be loading after the sign-in.
    await settingsKnown(visit)
    showPanels(visit, page)
    followDays(visit)
  },
} satisfies Page
