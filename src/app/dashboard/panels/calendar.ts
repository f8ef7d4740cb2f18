/*
 * Shows a month in whole weeks with the number of inspections on each day, and below it totals and
 * a filter by state. The chosen month, specialist and state are kept in one object that goes out
 * with each load, and a change to it reloads the panel. A click on a day opens it in the planner
 * passed in, whose signal comes back to move the mark without a reload. The whole reply is treated
 * as a single row, which the body draws.
 */
import { html, nothing } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { ask } from '#lib/dialog/question.ts'
import { loadingState } from '#lib/page/states.ts'
import type { Reply } from '#lib/server/request.ts'
import { format, fromDB } from '#lib/text/dates.ts'
import type { Visit } from '#lib/visit.ts'
import type { ListPanel, PanelState } from '#lib/widgets/list-panel/list-panel.ts'
import { localSelect } from '#lib/widgets/select/local-select.ts'
import { serverSelect } from '#lib/widgets/select/server-select.ts'
import { startPanel } from './common.ts'
import { dateAt } from './month.ts'
import { askPeriod, type Plan } from './plan.ts'

/**
 * Holds only the number of the day; its full date is worked out from its place in the list.
 */
interface Day {
  d: number
  /** Belongs to the month; is a weekend; is today; somebody is on vacation. */
  on?: boolean
  w?: boolean
  t?: boolean
  v?: boolean
  /** How many inspections it has. */
  c?: number
}

interface Vacation {
  id: number
  name: string
  from: string
  to: string
}

interface Month extends Reply {
  dates?: Day[]
  /** The specialist whom the counts are about. */
  sip?: number
  count?: number | null
  notAllocated?: number
  notPlanned?: number
  /** How many vacations there are. */
  cv?: number
  vacations?: Vacation[]
}

const id = 'req-calendar'
const everybody = 'Все сотрудники'
const weekdays = ['Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб', 'Вс']
const states = ['Все', 'В плане', 'В работе', 'Исполнено']

/** A month of inspections; a click on a day shows it in the plan. */
export function reqCalendar(plan: Plan): ListPanel {
  // The values are strings because they come from selects. A uid of '0' means everybody, and a
  // filter of '0' is the first of the states.
  const chosen = { data: format('Y-m'), uid: '0', filter: '0' }

  function choose(change: Partial<typeof chosen>): void {
    // Changes the object in place, as the panel's data function hands out this same one. Fields
    // that are not named keep their values, so a new month keeps the specialist and the state.
    Object.assign(chosen, change)
    panel.reload()
  }

  async function newDate(): Promise<void> {
    const data = await askPeriod('month', 'Укажите месяц: ', chosen.data)
    // An empty answer means that no month was picked, and the calendar stays as it is.
    if (data) choose({ data })
  }

  function openDay(date: string): void {
    plan.open(date)
    document.getElementById(plan.id)?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
  }

  function dayCell(day: Day, place: number, days: Day[]) {
    // Days at the edges may belong to a neighbouring month: in 2025-01 a first place holding 30
    // without the on flag becomes 2024-12-30.
    const date = dateAt(chosen.data, days, place)
    const classes = classesOf(day, Number(chosen.uid) > 0)
    const count = Number(day.c)
    // A day outside the month is plain text unless it has inspections; then it stays a button that
    // opens the planner.
    if (!day.on && !count) return html`<span class=${classes}>${day.d}</span>`
    // Parts that are 0, false or missing drop out, so a day with 3 inspections and no vacation
    // reads as its date and "заявок: 3".
    const hint = [fromDB(date), count && `заявок: ${count}`, day.v && 'отпуск'].filter(Boolean).join(', ')
    // The handler of the planner's signal sets aria-pressed past lit, so live compares with what
    // the page holds now; lit's last rendered value could be stale.
    return html`<button type="button" class=${classes} data-date=${date} title=${hint}
      aria-pressed=${live(String(date === plan.day()))} @click=${() => openDay(date)}
    >${day.d}${count ? html`<span class="visually-hidden">, заявок: </span><b>${count}</b>` : nothing}</button>`
  }

  // The month is undefined until a reply has come; then the dates show the loading state or
  // nothing.
  const body = ({ status, rows: [month], visit }: PanelState<Month>) =>
    html`<div class="calendar">
      <select name="uid" class="form-select select-picker" aria-label="Сотрудник"><option value="0">${everybody}</option></select>
      <div class="calendar-week" aria-hidden="true">${weekdays.map((name) => html`<span>${name}</span>`)}</div>
      <div class="calendar-dates">${month?.dates?.map(dayCell) ?? (status === 'loading' ? loadingState : nothing)}</div>
      <div class="calendar-foot">
        <div class="calendar-summary">${month ? summary(month, chosen.data, visit) : nothing}</div>
        <select name="filter" class="form-select select-picker" aria-label="Состояние">
          ${states.map((label, value) => html`<option value=${value}>${label}</option>`)}
        </select>
      </div>
    </div>`

  const panel = startPanel<Month>({
    id,
    // A day is added only to make a full date of the month: 2025-01 becomes 2025-01-08, of which
    // the month and year are shown.
    title: () => html`<button type="button" class="calendar-month" title="Выбрать месяц" @click=${newDate}>
      ${fromDB(`${chosen.data}-08`, 'F Y')} <i class="fas fa-caret-down" aria-hidden="true"></i>
    </button>`,
    icon: 'fas fa-calendar-days',
    path: 'dashboard/data/reqCalendar',
    data: () => chosen,
    rows: (reply) => [reply],
    body,
  })

  function start(visit: Visit, element: HTMLElement): void {
    const staff = element.querySelector<HTMLSelectElement>('[name=uid]')!
    const state = element.querySelector<HTMLSelectElement>('[name=filter]')!
    serverSelect(staff, 'system/users/helper', { d: { input: 'userslist', null: everybody } })
    localSelect(state, { search: false })
    // One listener on the panel's element hears both selects and reads both values, whichever has
    // changed. An empty specialist counts as everybody.
    visit.on(element, 'change', () => choose({ uid: staff.value || '0', filter: state.value }))
    // Runs also when the date was picked in the planner itself, so the mark follows either way. It
    // ends with the visit.
    plan.opened.on(() => {
      for (const day of element.querySelectorAll<HTMLElement>('[data-date]'))
        day.ariaPressed = String(day.dataset.date === plan.day())
    }, visit)
  }

  return {
    ...panel,
    enter(visit, page) {
      // The selects are wired after the panel's own entering; start relies on finding both inside
      // the element.
      panel.enter(visit, page)
      start(visit, page.querySelector(`#${id}`)!)
    },
  }
}

/**
 * The vacation circle appears only when one person is chosen. For everybody, a day of the month
 * with a vacation and 2 inspections gets "vacationX circle orange clickable".
 */
const classesOf = ({ on, w, t, v, c }: Day, isOnePerson: boolean) =>
  [
    !on && 'off',
    w && 'weekend',
    t && 'active',
    v && 'vacationX',
    v && isOnePerson && 'circle vacation',
    Number(c) && 'circle orange clickable',
  ]
    .filter(Boolean)
    .join(' ')

function summary(
  { sip, count, notAllocated, notPlanned, cv, vacations }: Month,
  month: string,
  visit: Visit,
) {
  const tasks = '#/laboratory/tasks?action=filter'
  // A specialist of 0 or none is left out of the address; with month 2025-01 and sip 7 it ends in
  // "&mtn=2025-01&sip=7".
  const ofMonth = `${tasks}&mtn=${month}${Number(sip) ? `&sip=${sip}` : ''}`
  // A count of 0 still gets its line, while the other totals show only above nothing: their 0 is
  // falsy and is filtered out below.
  const lines = [
    count !== undefined &&
      count !== null &&
      html`<a class="text-success" href=${ofMonth}>В плане или работе: ${count}</a>`,
    Number(notAllocated) &&
      html`<a class="text-danger" href="${tasks}&sip=null&mtn=${month}">Не распределено: ${notAllocated}</a>`,
    Number(notPlanned) && html`<a href=${ofMonth}>Не запланировано: ${notPlanned}</a>`,
    Number(cv) &&
      vacations &&
      html`<button type="button" class="text-warning" @click=${() => showVacations(vacations, visit)}>Отпусков: ${cv}</button>`,
  ]
  return lines.filter(Boolean)
}

function showVacations(vacations: Vacation[], visit: Visit) {
  const lines = vacations.map(
    ({ id, name, from, to }) =>
      html`<li><a href="#/system/users/id/${id}">${name} с ${fromDB(from)} по ${fromDB(to)}</a></li>`,
  )
  return ask({
    icon: 'info',
    title: 'Отпуска',
    text: lines.length
      ? html`<ol class="vacation-list">${lines}</ol>`
      : 'Отпусков в этом месяце не запланировано',
    footer: html`<a href="#/system/users?tab=vacation">График отпусков</a>`,
    visit,
  })
}
