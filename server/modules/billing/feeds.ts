/*
 * Works out which protocols in a period still await an act, and answers the customer and invoice
 * queries that build on it. periodOf yields an inclusive pair of date strings; unbilled compares
 * them as text and also puts them in its cache key.
 */
import {
  type Feed,
  type Firm,
  isoDate,
  numberOf,
  type SentRecord,
  textOf,
  type Values,
} from '#server/authoring.ts'
import { Status } from '../laboratory/codes.ts'
import { linesOf } from './lines.ts'

export function periodOf({ period, month, from, to }: Partial<SentRecord>): [start: string, end: string] {
  if (period !== 'month') return [textOf(from), textOf(to)]
  const [year = 0, number = 0] = textOf(month).split('-').map(Number)
  // Day 0 of the following month is the last day of the asked one: Date counts months from zero,
  // so '2024-02' gives number 2 and ends on 2024-02-29. An empty month yields two empty strings.
  return year ? [`${month}-01`, `${month}-${new Date(year, number, 0).getDate()}`] : ['', '']
}

/** The protocols approved in a period that have reached a status and are in no act yet. */
export const unbilled = (firm: Firm, [start, end]: [string, string], status: number) =>
  firm.cached(`unbilled ${start} ${end} ${status}`, () => {
    const lines = [...firm.table('customers/acts')].flatMap(({ lines }) => linesOf({ lines }))
    // Lines without a protocol add only undefined here, which matches no id.
    const billed = new Set(lines.map(({ protocol }) => protocol))
    return [...firm.table('laboratory/requests/data')]
      .filter(
        ({ id, pstat }) => Number(pstat) >= status && Number(pstat) <= Status.published && !billed.has(id),
      )
      .filter(({ pdate }) => start <= String(pdate) && String(pdate) <= end)
      .map(({ id, zid, prnum, price }) => {
        const { cid, aid }: Values = firm.table('laboratory/requests').find(Number(zid)) ?? {}
        return { id, prnum: String(prnum), price: Number(price), cid: Number(cid), aid: Number(aid) }
      })
  })

/** The queries that billing sends to `customers/helper`. */
export const billingFeeds: Record<string, Feed> = {
  cidForActs: {
    of: 'customers',
    takes: ['month', 'period', 'from', 'to', 'status'],
    where: ({ id }, asked, firm) =>
      unbilled(firm, periodOf(asked), numberOf(asked.status)).some(({ cid }) => cid === id),
  },
  clientInvoices: {
    of: 'customers/invoice',
    takes: ['inn', 'date'],
    // An invoice already paid on exactly the asked date stays selectable beside the unpaid ones.
    where: ({ cid, paid }, { inn, date }, firm) =>
      (!paid || paid === isoDate(textOf(date))) && firm.table('customers').find(Number(cid))?.inn === inn,
  },
}
