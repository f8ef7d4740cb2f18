/*
 * Lists the active requests of the lift desk and gathers the counts for its tiles. Three places
 * tell the shared deskCounted signal, each with one field only: the reply of the list, the count
 * of complaints loaded alongside it, and the planned count, which the page asks for separately.
 */
import { html, nothing } from 'lit-html'
import { firstRows } from '#lib/grid/source.ts'
import { post, quietly, RequestFailure } from '#lib/server/request.ts'
import { signal } from '#lib/signal.ts'
import { fromDB } from '#lib/text/dates.ts'
import type { Visit } from '#lib/visit.ts'
import type { DeskCounts } from '../tiles.ts'
import { linked, startPanel } from './common.ts'

export const requestsPath = 'maintenance/requests/list'

export const deskCounted = signal<DeskCounts>()

interface DeskRequest {
  id: number
  begindat: string
  address_txt: string
  /** The entrance. */
  front_txt?: string
  complaint: string
  typecomplaint: number
  /** When the passengers were released. */
  outtime?: string
}

const entrapment = 1

function requestLine({ begindat, address_txt, front_txt, complaint, typecomplaint, outtime }: DeskRequest) {
  // An entrapment is an alarm only until a release time is entered. The type is converted because
  // it may come as text.
  const isStuck = Number(typecomplaint) === entrapment && !outtime
  const alarm = html`<i class="fas fa-triangle-exclamation" role="img" aria-label="Пассажиры в кабине"></i> `
  return html`<span class=${isStuck ? 'fw-bold text-danger' : nothing}>
    ${isStuck ? alarm : nothing}<span class=${isStuck ? nothing : 'text-secondary'}>${fromDB(begindat, 'd.m.Y H:i')}:</span>
    ${address_txt}${front_txt ? `, п.${front_txt}` : ''} - ${complaint}
  </span>`
}

export const activeRequests = startPanel<DeskRequest>({
  id: 'DashMaintenanceRequests',
  title: linked('Активные заявки', '#/maintenance/dispatcher'),
  icon: 'fas fa-headset',
  path: requestsPath,
  data: () => ({ ...firstRows(30, { id: 'desc' }), tab: 'WorkingList' }),
  rows({ records, rows }: { records?: unknown; rows?: unknown }) {
    // The total goes out as a side effect of reading the rows, which saves a request. It may
    // exceed the 30 rows asked for; a missing total counts as 0.
    deskCounted.tell({ requests: Number(records) || 0 })
    return Array.isArray(rows) ? rows : []
  },
  alongside: countComplaints,
  columns: [{ cell: requestLine }],
  link: ({ id }) => `#/maintenance/dispatcher?id=${id}`,
  empty: 'Активных заявок нет',
  removedWhen: ['failed'],
})

async function count(path: string, fields: object, visit: Visit): Promise<number> {
  // One row is enough, as only the total is read. The given fields are spread last and win over
  // those of firstRows.
  const reply = await visit.latest(path, post(path, { ...firstRows(1), ...fields }))
  return Number(reply?.records) || 0
}

async function countComplaints(visit: Visit): Promise<void> {
  deskCounted.tell({
    complaints: await quietly(count('maintenance/complaints/list', { tab: 'Open' }, visit)),
  })
}

export async function countPlanned(visit: Visit): Promise<void> {
  try {
    deskCounted.tell({ planned: await count(requestsPath, { tab: 'PlaneList', limit: 1 }, visit) })
  } catch (failure) {
    // A 403 is swallowed: the planned count is then never told and stays unknown. Any other
    // failure goes on to the caller.
    if (!(failure instanceof RequestFailure) || failure.status !== 403) throw failure
  }
}
