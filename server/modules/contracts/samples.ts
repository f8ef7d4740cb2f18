/*
 * Generates sample contracts and agreements whose dates are counted from today. `terms` first
 * decides who has which contract and when it starts; `sampleContracts` fills in the details, and
 * `sampleAgreements` amends some of the older ones. `conditionsOn` then reads both to tell which
 * price holds on a day. Contracts are looked up by position as `[id - 1]`, so ids must run from 1
 * in the order of the array.
 */
import { attached } from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'
import { Random } from '#server/samples/random.ts'
import { groupedBy, numbered, once } from '#server/samples/records.ts'
import { largeCustomer, liftsByHouse } from '../addresses/samples.ts'
import { employeesOf, partiesAs } from '../customers/samples.ts'
import { ContractKind } from './kinds.ts'

/** A contract runs for a year from `start`, which counts days from today. */
interface Term {
  cid: number
  tp: number
  start: number
}

export const year = 365

/**
 * Kinds without an entry here get the prefix 'Д' in `sampleContracts`.
 */
const numberPrefixes: Record<number, string> = {
  [ContractKind.assessment]: 'ИЛ',
  [ContractKind.maintenance]: 'ТО',
  [ContractKind.intercom]: 'ДФ',
  [ContractKind.installation]: 'М',
}

/** Every customer has this year's contract with the laboratory, most had one last year, some have signed the next. */
function customerTerms(random: Random, cid: number): Term[] {
  // The large customer's contract always began 200 days ago; the others start at a random day
  // within the past year.
  const start = cid === largeCustomer.id ? -200 : -random.whole(5, year - 5)
  const term = (tp: number, from: number) => ({ cid, tp, start: from })
  // Chooses customers by remainder: with `every` at 4, those with ids 1, 5, 9 and so on get such a
  // contract.
  const other = (tp: number, every: number) => (cid % every === 1 ? [term(tp, -random.whole(30, 330))] : [])
  // Customer 21 with a start of -340 gets contracts from -340, from -705 (21 is not a multiple of
  // 5) and from 25 (fewer than 30 days are left, as -340 < -335). Since 21 leaves 1 when divided
  // by 4 and by 10, maintenance and intercom are added.
  return [
    term(ContractKind.assessment, start),
    ...(cid % 5 ? [term(ContractKind.assessment, start - year)] : []),
    ...(start < 30 - year ? [term(ContractKind.assessment, start + year)] : []),
    ...other(ContractKind.maintenance, 4),
    ...other(ContractKind.intercom, 10),
    ...other(ContractKind.installation, 40),
    ...other(ContractKind.otherSale, 70),
  ]
}

const terms = once(() => {
  const random = new Random(6)
  const sales = partiesAs('customer').flatMap(({ id }) => customerTerms(random, id))
  const purchases = partiesAs('supplier').map(({ id }) => ({
    cid: id,
    tp: id % 4 ? ContractKind.supply : ContractKind.otherPurchase,
    start: -random.whole(10, 500),
  }))
  // Numbered only after joining, so sales and purchases share one run of ids.
  return numbered([...sales, ...purchases])
})

/**
 * All prices follow from the first: 2500 gives 3300, 7500 and 10000.
 */
function prices(random: Random) {
  const price_per = random.whole(22, 38) * 100
  return { price_per, price_cht: price_per + 800, price_full: price_per * 3, price_sur: price_per * 4 }
}

function payment(random: Random) {
  // 3 is listed twice to make it more frequent; only 2, partial prepayment, comes with an amount,
  // given in per cent.
  const pay = random.pick([1, 2, 3, 3])
  return pay === 2 ? { pay, pay_tp: 1, prepay: random.pick([30, 50]) } : { pay }
}

export const sampleContracts = once(() => {
  const random = new Random(7)
  return terms().map(({ id, cid, tp, start }) => {
    // Signing precedes the start by up to ten days. For a contract that starts in the future it is
    // counted from today instead, so no signing date lies ahead.
    const dsing = sampleDay(Math.min(start, 0) - random.whole(0, 10))
    // The last day is inclusive: a start of -200 ends on day 164, which makes 365 days.
    const dend = sampleDay(start + year - 1)
    // Contract 7 of the laboratory becomes 'ИЛ-107/' followed by the last two digits of the year
    // of signing.
    const cnum = `${numberPrefixes[tp] ?? 'Д'}-${100 + id}/${dsing.slice(2, 4)}`
    // A start of -365 ended yesterday and is over; a start of -364 ends today and still runs.
    const isOver = start <= -year
    // Contracts begun more than 20 days ago count as signed; for the rest it is left to chance.
    const isSigned = start < -20 || random.chance(50)
    // Every party needs at least one employee here, or reading `signer.id` fails.
    const signer = employeesOf(cid)[0]!
    return {
      id,
      cid,
      tp,
      cnum,
      dsing,
      dstart: sampleDay(start),
      dend,
      mc: tp === ContractKind.assessment || tp >= ContractKind.supply ? 1 : 2,
      quan:
        tp === ContractKind.assessment || tp === ContractKind.maintenance
          ? liftsByHouse(cid).flat().length
          : 0,
      ...(tp === ContractKind.assessment && prices(random)),
      ...payment(random),
      ...(tp === ContractKind.installation && { ctp: 1, cntp: 5, cndat: dend }),
      signed: signer.id,
      signed_info: signer.funct === 'Индивидуальный предприниматель' ? 'Листа записи ЕГРИП' : 'Устава',
      scan_file: isSigned && id % 3 !== 0 ? 'scan.pdf' : '',
      ch_sg: isSigned ? 1 : 0,
      ch_ho: isSigned && random.chance(85) ? 1 : 0,
      ch_gc: random.chance(8) ? 1 : 0,
      ch_fn: isOver ? 1 : 0,
      ch_arch: isOver && random.chance(40) ? 1 : 0,
      comment: random.chance(8) ? 'Оригинал передан с курьером' : '',
      ufiles: random.chance(30) ? [attached('Адресный список.pdf', dsing)] : [],
    }
  })
})

export const sampleAgreements = once(() => {
  const random = new Random(8)
  // The latest agreement begins 80 days into a contract, so with a start before -90 every sample
  // agreement has already begun.
  const amended = terms().filter(
    ({ id, tp, start }) => tp <= ContractKind.maintenance && start < -90 && id % 4 === 1,
  )
  // Contract 13 gets two agreements, on days 40 and 80, because 13 % 3 is 1; contract 5 gets one,
  // on day 60.
  return numbered(
    amended.flatMap(({ id: agree_id, tp, start }) =>
      (agree_id % 3 === 1 ? [40, 80] : [60]).map((after, index) => {
        const { quan, price_per = 0, price_cht, price_full, price_sur } = sampleContracts()[agree_id - 1]!
        // Each rise is counted from the contract's own price: 2500 becomes 2600 in the first
        // agreement and 2700 in the second.
        const raised = price_per + 100 * (index + 1)
        return {
          agree_id,
          dnum: String(index + 1),
          dsing: sampleDay(start + after - random.whole(1, 10)),
          dstart: sampleDay(start + after),
          quan,
          ...(tp === ContractKind.assessment
            ? {
                inform: `Цена периодического освидетельствования — ${raised} руб. за лифт`,
                price_per: raised,
                price_cht,
                price_full,
                price_sur,
              }
            : { inform: 'Уточнён перечень обслуживаемых лифтов' }),
        }
      }),
    ),
  )
})

const agreementsOf = once(() => groupedBy(sampleAgreements(), ({ agree_id }) => agree_id))

/** The laboratory's contracts that have begun. */
export const assessmentTerms = () =>
  terms().filter(({ tp, start }) => tp === ContractKind.assessment && start <= 0)

/** The agreement in force on a day (0 for none), and the price that it or the contract sets for a kind of assessment. */
export function conditionsOn(day: string, aid: number, kind: number) {
  // No sorting is needed, because a contract's agreements are generated in order of their start.
  // Changing that order would make `at(-1)` pick the wrong one.
  const agreement = agreementsOf()(aid)
    .filter(({ dstart }) => dstart <= day)
    .at(-1)
  // The agreement is spread last, so its prices override the contract's; without an agreement the
  // spread adds nothing.
  const { price_per, price_cht, price_full, price_sur } = { ...sampleContracts()[aid - 1]!, ...agreement }
  // `kind` counts from 1 in the order of this array, so 3 picks `price_full`. A kind outside 1 to
  // 4, or a contract without prices, gives 0.
  return { agrid: agreement?.id ?? 0, price: [price_per, price_cht, price_full, price_sur][kind - 1] ?? 0 }
}
