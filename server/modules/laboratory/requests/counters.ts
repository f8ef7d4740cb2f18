/*
 * Counts lifts for the start page in one pass over the table's rows, narrowed first by who asks
 * and then by status and date.
 */
import { type Call, isAdministrator, today } from '#server/authoring.ts'
import { Status } from '../codes.ts'
import { lifts } from './lifts.ts'

const started: number[] = [Status.new, Status.draft, Status.inWork]
const issued: number[] = [Status.approved, Status.sent, Status.published]

/** The start page's counters: an administrator's are the whole laboratory's, anybody else's his own. */
export function counters({ firm, uid }: Call) {
  const day = today()
  const all = [...firm.table(lifts)]
  // A lift is one's own as either of its two specialists, `sip` or `sip2`.
  const own = isAdministrator(firm, uid) ? all : all.filter(({ sip, sip2 }) => sip === uid || sip2 === uid)
  const tested = own.filter(({ pstat }) => pstat >= Status.new)
  // Dates are compared as text, so the month is matched by its first seven characters, as in
  // 2024-05. `today` and `month` look at lifts with a protocol, `nullplan` at those without one.
  return {
    today: tested.filter(({ tdate }) => tdate === day).length,
    month: tested.filter(({ tdate }) => tdate.startsWith(day.slice(0, 7))).length,
    work: own.filter(({ pstat }) => started.includes(pstat)).length,
    debt: own.filter(({ pstat, has_act }) => issued.includes(pstat) && !has_act).length,
    nullplan: own.filter(({ pstat, plandat }) => pstat === Status.notCreated && !plandat).length,
  }
}
