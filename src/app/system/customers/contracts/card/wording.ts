/** How the card words a contract's prices, payment and term. */
import { fromDB } from '#lib/text/dates.ts'
import {
  Counted,
  is,
  Pay,
  type Payment,
  type Prices,
  pricedKinds,
  priceSum,
  type Term,
  Unit,
} from '../contract.ts'

/**
 * Groups digits by the browser's locale. Null reads as 0 but undefined as NaN, so a missing amount
 * has to be settled by the caller, as `prepay ?? 0` does.
 */
export const grouped = (amount: unknown) => Number(amount).toLocaleString()

/**
 * The order of the lines on the card, which differs from `priceFields`: here the full price comes
 * last.
 */
const priceNames: [keyof Prices, string][] = [
  ['price_per', ' - Периодика: '],
  ['price_cht', ' - Частичка: '],
  ['price_sur', ' - Обследование: '],
  ['price_full', ' - Полное: '],
]

export const priceLines = (prices: Prices): string[] =>
  priceNames
    .filter(([field]) => Number(prices[field]) > 0)
    .map(([field, name]) => `${name}${grouped(prices[field])} руб. / лифт`)

/** Undefined with several prices, as nobody knows which of them will apply. */
export const contractPrice = (contract: Prices & { quan?: unknown }): number | undefined =>
  pricedKinds(contract).length === 1 ? priceSum(contract) * (Number(contract.quan) || 0) : undefined

const unitNames = { [Unit.percent]: '%', [Unit.roubles]: ' руб.' }

/**
 * A `pay` of 2 with `prepay` 30 and `pay_tp` 1 gives "Предоплата 30%". A unit without a name adds
 * nothing after the amount, and an unknown `pay` gives undefined, for which the card has its own
 * text.
 */
export function paymentWording({ pay, prepay, pay_tp }: Payment): string | undefined {
  if (is(pay, Pay.inAdvance)) return 'Предоплата 100%'
  if (is(pay, Pay.partlyInAdvance))
    return `Предоплата ${grouped(prepay ?? 0)}${unitNames[String(pay_tp)] ?? ''}`
  return is(pay, Pay.afterwards) ? 'Постоплата' : undefined
}

export const typeWording = ({ ctp }: Term) => (Number(ctp) ? 'Контракт: разовый' : 'Контракт: периодический')

const dayNames = { [Counted.workingDays]: ' рабочих дней', [Counted.calendarDays]: ' календарных дней' }

export function daysWording({ cntp, cndd }: Term): string | undefined {
  // A term that runs to a fixed date has no entry in `dayNames`, so it yields no line here and is
  // left to `dateWording`.
  const days = dayNames[String(cntp)]
  return days && Number(cndd) > 0 ? `Срок исполнения: ${cndd}${days}` : undefined
}

export function dateWording({ cntp, cndat }: Term): string | undefined {
  // A date stored as zeros, such as '0000-00-00', counts as no date.
  if (!cndat || cndat.startsWith('0000')) return undefined
  return `${is(cntp, Counted.fixedDate) ? 'Срок исполнения: ' : 'Контрольная дата: '}${fromDB(cndat)}`
}

/** The server sends some dates ready to be read. */
export const shownDate = (date: string) => (/^\d{4}-/.test(date) ? fromDB(date) : date)
