/*
 * Shows two duty rosters with a column for each date: emergency crews, one row per crew, and
 * dispatchers, all in a single row. The dates are known only from the reply, so both panels make
 * their columns from the loaded rows. Both mark a day with nobody on duty through onDuty.
 */
import { html } from 'lit-html'
import { isRecord } from '#lib/form/values.ts'
import { fromDB } from '#lib/text/dates.ts'
import { soonestEnding, startPanel } from './common.ts'

const dayHeading = (date: string) => fromDB(date, 'd F')

const onDuty = (badges: unknown[]) =>
  html`<div class="on-duty">
    ${badges.length ? badges : html`<span class="status-badge text-danger" title="Никто не дежурит"> - - </span>`}
  </div>`

interface Crew {
  id: number
  title: string
  foreman?: string
  /** Date → the names on duty. */
  data?: Record<string, string[] | null>
}

/** Crews may name different dates: each date has one column. */
const datesOf = (crews: Crew[]) => [...new Set(crews.flatMap(({ data }) => Object.keys(data ?? {})))].sort()

const crewOn =
  (date: string) =>
  ({ data }: Crew) => {
    const names = data?.[date]
    // A date the crew does not name leaves the cell blank, while a date with null or an empty list
    // is marked as a day without duty.
    if (names === undefined) return ''
    return onDuty(
      Object.values(names ?? []).map((name) => html`<span class="status-badge text-success">${name}</span>`),
    )
  }

/**
 * Sorts out values of the reply that are not crews, such as a plain number beside them.
 */
const isCrew = (value: unknown): value is Crew => isRecord(value) && 'id' in value

export const EmergencyCalendar = startPanel<Crew>({
  id: 'DashEmergencyCalendar',
  title: 'График Аварийной службы',
  icon: 'fas fa-truck-medical',
  path: 'dashboard/maintenance/emergencyCalendar',
  data: soonestEnding,
  // The crews are the values of the reply, whatever their keys.
  rows: (reply) => Object.values(reply ?? {}).filter(isCrew),
  columns: (crews) => [
    { heading: 'Группа', cell: ({ title }) => title },
    ...datesOf(crews).map((date) => ({ heading: dayHeading(date), cell: crewOn(date) })),
  ],
  tip: ({ foreman }) => `Прораб: ${foreman ?? ''}`,
  link: ({ id }) => `#/maintenance/address?action=calendarEmergency&id=${id}`,
  removedWhen: ['empty'],
})

/** Date → staff id → name. */
type Shifts = Record<string, unknown>

const dispatchers = (names: unknown) =>
  onDuty(
    Object.entries(names ?? {}).map(
      ([id, name]) => html`<a class="status-badge text-success" href="#/system/users/id/${id}">${name}</a>`,
    ),
  )

export const DispatcherCalendar = startPanel<Shifts>({
  id: 'DashDispatcherCalendar',
  title: 'График работы диспетчеров',
  icon: 'fas fa-user-clock',
  path: 'dashboard/maintenance/dispatcherCalendar',
  data: () => ({ lifeTime: true }),
  // The whole object of dates becomes one row. Without dates there are no rows, and the panel
  // counts as empty and is removed.
  rows: ({ data }) => (isRecord(data) && Object.keys(data).length ? [data] : []),
  // The default covers a call without rows, which then gives no columns.
  columns: ([shifts = {}]) =>
    Object.entries(shifts).map(([date, names]) => ({
      heading: dayHeading(date),
      // Takes no row, since the names already belong to this column's date and there is only one
      // row.
      cell: () => dispatchers(names),
    })),
  removedWhen: ['empty'],
})
