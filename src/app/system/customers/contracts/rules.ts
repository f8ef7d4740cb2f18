/** What follows from the user's changes in the contract editor, and what a contract proposes to other dialogs. */
import {
  type Contract,
  Counted,
  is,
  Kind,
  Pay,
  type Payment,
  type Prices,
  pricedKinds,
  priceFields,
  Unit,
} from './contract.ts'

type Values = Record<string, unknown>
type Changes = Record<string, string>

export const isPartlyPrepaid = ({ pay }: Values) => is(pay, Pay.partlyInAdvance)
export const isOneOff = ({ ctp }: Values) => is(ctp, '1')
export const mayCountFromPayment = ({ pay }: Values) => Number(pay) < Number(Pay.afterwards)
export const isCountedInDays = ({ cntp }: Values) => !is(cntp, Counted.fixedDate)

const termFields = ['ctp', 'cntp', 'pay', 'cndd', 'dstart', 'cnpay']

const withoutPrices: Changes = Object.fromEntries(priceFields.map((name) => [name, '']))

/** The fields to set after the user has changed one. Filling the form sets nothing. */
export const afterChange = (name: string, values: Values): Changes => ({
  ...(name === 'dsing' && { dstart: String(values.dsing) }),
  ...(name === 'pay' && !isPartlyPrepaid(values) && { pay_tp: Unit.none, prepay: '' }),
  ...(name === 'tp' && !is(values.tp, Kind.assessment) && withoutPrices),
  ...(name === 'ctp' && !isOneOff(values) && { ...withoutDays(values), cndd: '', cnpay: '' }),
  ...(termFields.includes(name) && isOneOff(values) && termChanges(name, values)),
})

/** The contract's end goes with the days if they gave it, as working or as calendar days. */
function withoutDays(values: Values): Changes {
  const ends = [Counted.workingDays, Counted.calendarDays].map((cntp) => termEnd({ ...values, cntp }))
  return { cndat: '', ...(ends.includes(String(values.dend)) && { dend: '' }) }
}

function termChanges(name: string, values: Values): Changes {
  const end = termEnd(values)
  return {
    ...(!mayCountFromPayment(values) && { cnpay: '' }),
    ...(name === 'cntp' && !isCountedInDays(values) && withoutDays(values)),
    ...(end && { cndat: end, dend: end }),
  }
}

const lastYear = 9999

/** The start day is not counted, and holidays count as working days. */
function termEnd({ dstart, cndd, cntp }: Values): string | undefined {
  const days = Math.ceil(Number(cndd))
  if (!(days > 0)) return undefined
  const date = new Date(String(dstart))
  if (is(cntp, Counted.calendarDays)) addDays(date, days)
  else if (is(cntp, Counted.workingDays)) addWorkingDays(date, days)
  else return undefined
  return date.getUTCFullYear() <= lastYear ? date.toISOString().slice(0, 10) : undefined
}

const addDays = (date: Date, days: number) => date.setUTCDate(date.getUTCDate() + days)

const isWeekend = (date: Date) => [0, 6].includes(date.getUTCDay())

function addWorkingDays(date: Date, days: number): void {
  addDays(date, Math.floor((days - 1) / 5) * 7)
  for (let left = ((days - 1) % 5) + 1; left > 0; left--)
    do addDays(date, 1)
    while (isWeekend(date))
}

/** What the link from a commercial proposal presets in a new contract. */
export function proposalPresets({ action, tp, price, quan, kp }: Values): Values {
  if (!action) return {}
  const priceField = priceFields.find((_, index) => is(tp, String(index + 1)))
  return {
    ...(quan ? { quan } : {}),
    ...(kp ? { kp } : {}),
    ...(priceField && price ? { [priceField]: price } : {}),
  }
}

/** Without a number of lifts the request keeps its own date, today. */
export function requestPresets(contract: Prices & Pick<Contract, 'quan' | 'dsing'>): Values {
  const { quan, dsing } = contract
  const [tp = '1'] = pricedKinds(contract)
  return { tp, ...(Number(quan) > 0 && { cnt: quan, ...(dsing && !dsing.startsWith('0000') && { dsing }) }) }
}

/** The advance in per cent, where the contract says it. */
export function advanceOf({ pay, pay_tp, prepay }: Payment): string {
  if (is(pay, Pay.inAdvance)) return '100'
  return is(pay, Pay.partlyInAdvance) && is(pay_tp, Unit.percent) ? String(prepay ?? '') : ''
}
