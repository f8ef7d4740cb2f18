/*
 * Makes sample acts and invoices out of the sample contracts, requests and lifts. Laboratory and
 * maintenance acts are merged by date and numbered, and each act then gives one invoice with the
 * same id. Payment, signature and exchange states are drawn from random generators with fixed
 * starting values, so the order of the draws matters.
 */
import { attached } from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'
import { Random } from '#server/samples/random.ts'
import { groupedBy, numbered, once } from '#server/samples/records.ts'
import { ContractKind } from '../contracts/kinds.ts'
import { sampleContracts } from '../contracts/samples.ts'
import { sampleCounterparties } from '../customers/samples.ts'
import { Status } from '../laboratory/codes.ts'
import { sampleLifts, sampleRequests } from '../laboratory/requests/samples.ts'
import { asItems, itemLine, protocolLine } from './lines.ts'

/** Protocols of the last days wait for their acts, so that there is something to form. */
const unbilledDays = 50

/** What is older than this is signed and paid, but for a few. */
const settledDays = 75

/**
 * Groups the published protocols by request and makes one act of each group. A request with no old
 * enough protocol has no dates and yields no act.
 */
function laboratoryActs() {
  const published = sampleLifts().filter(
    ({ pstat, pdate }) => pstat === Status.published && pdate < sampleDay(-unbilledDays),
  )
  const liftsOf = groupedBy(published, ({ zid }) => zid)
  return sampleRequests().flatMap(({ id, cid, aid }) => {
    const days = liftsOf(id)
      .map(({ pdate }) => pdate)
      .sort()
    // The dates are sorted as text, so the first and last of them bound the period.
    const [p_start, p_end] = [days[0], days.at(-1)]
    const lines = liftsOf(id).map((lift) => protocolLine(lift.id, lift.prnum, lift.price))
    return p_start && p_end ? { tp: 'laboratory', cid, aid, a_date: p_end, p_start, p_end, lines } : []
  })
}

const maintenanceActs = () =>
  sampleContracts()
    .filter(({ tp }) => tp === ContractKind.maintenance)
    .map(({ id, cid, quan }) => {
      // Spreads the ends over the last 25 days: contract 30 gives -(30 % 25) - 1, six days ago.
      // Starting 29 days earlier makes a period of 30 days, both ends included.
      const end = -(id % 25) - 1
      const lines = [
        itemLine('Техническое обслуживание лифтов', quan, 4500),
        itemLine('Диспетчерское обслуживание', 1, 3200, 'мес.'),
      ]
      const p_end = sampleDay(end)
      return { tp: 'manual', cid, aid: id, a_date: p_end, p_start: sampleDay(end - 29), p_end, lines }
    })

function exchangeState(random: Random, cid: number, isSettled: boolean) {
  // Counterparty ids are taken to run from 1 without gaps, so the id less one is the index.
  const isConnected = sampleCounterparties()[cid - 1]!.edo_id !== ''
  // The repeated zeros are weights: an unsettled document of a connected customer has three
  // chances in five of state 0, which also leaves edo empty.
  const edo_status = isConnected ? (isSettled ? 5 : random.pick([0, 0, 0, 2, 7])) : 0
  return { edo_status, edo: edo_status ? `doc-${random.whole(100_000, 999_999)}` : '' }
}

export const sampleActs = once(() => {
  const random = new Random(31)
  const byDate = [...laboratoryActs(), ...maintenanceActs()].sort((one, other) =>
    one.a_date.localeCompare(other.a_date),
  )
  // Sorting precedes numbering so that act numbers follow the dates.
  return numbered(byDate).map((act) => {
    // An extra draw anywhere in this callback would shift the results of all the acts after it.
    const isSigned = random.chance(act.a_date < sampleDay(-settledDays) ? 95 : 30)
    return {
      ...act,
      a_num: String(act.id),
      signed: isSigned ? 1 : 0,
      ufiles: isSigned && random.chance(60) ? [attached('Акт с подписями.pdf', act.a_date)] : [],
      ...exchangeState(random, act.cid, isSigned),
    }
  })
})

export const sampleInvoices = once(() => {
  const random = new Random(32)
  return sampleActs().map(({ id, cid, aid, a_date, lines }) => {
    const isPaid = random.chance(a_date < sampleDay(-settledDays) ? 95 : 25)
    return {
      id,
      cid,
      aid,
      act: id,
      tp: sampleContracts()[aid - 1]!.pay === 1 ? 0 : 1,
      i_num: String(id),
      i_date: a_date,
      paid: isPaid ? a_date : '',
      lines: asItems(lines),
      ...exchangeState(random, cid, isPaid),
    }
  })
})
