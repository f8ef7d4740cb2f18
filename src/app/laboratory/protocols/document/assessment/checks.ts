import type { ProtocolHeader } from '../../record.ts'
import { isFilled, type TestDocument } from '../document.ts'
import { type ActItem, itemsOf, swapItem } from './act.ts'
import { type CheckTable, TabLi } from './check-texts.ts'

/** Row → check → outcome; a row is null where the lift's design has no such device. */
export type Checks = Record<string, Record<string, number> | null>

declare module '../document.ts' {
  interface TestDocument {
    /** The function of the safety devices. */
    safety?: Checks
    /** The tests of the lift. */
    elv?: Checks
  }
}

/** Every outcome above these is a failure. */
export const Outcome = { none: 0, passed: 1 } as const

export interface Check {
  tab: CheckTable
  row: number
  number: number
  outcomes: string[]
}

export const checkTables: CheckTable[] = ['safety', 'elv']

export const checksOf = (tab: CheckTable, row?: number): Check[] =>
  TabLi[tab]
    .flatMap(({ checks }, place) =>
      checks.map((outcomes, check) => ({ tab, row: place + 1, number: check + 1, outcomes })),
    )
    .filter((check) => row === undefined || check.row === row)

/** A stored code that the check doesn't have counts as not assessed. */
export function outcomeOf(document: TestDocument, { tab, row, number, outcomes }: Check): number {
  const code = Number(document[tab]?.[row]?.[number])
  return outcomes[code - 1] ? code : Outcome.none
}

export const isApplicable = (document: TestDocument, tab: CheckTable, row: number) =>
  document[tab]?.[row] !== null

export const isRaisedBy = ({ tab, tv, tn }: ActItem, check: Check) =>
  tab === check.tab && Number(tv) === check.row && Number(tn) === check.number

export const itemOf = (document: TestDocument, check: Check) =>
  itemsOf(document).findLast((item) => isRaisedBy(item, check))

/** Stores an outcome. A failed check owns one item of the act, any other has none. */
export function setOutcome(document: TestDocument, check: Check, code: number, crit = 9): void {
  const { tab, row, number, outcomes } = check
  document[tab] = Object.assign(document[tab] ?? {}, {
    [row]: { ...document[tab]?.[row], [number]: code },
  })
  const text = code > Outcome.passed && outcomes[code - 1]
  const raised = { tab, tv: row, tn: String(number), val: code, crit, days: 0, mod: 'tIsp', gost: '' }
  swapItem(document, itemOf(document, check), text ? { ...raised, text } : undefined)
}

const freshOutcome = (isAutoFilled: boolean) => (isAutoFilled ? Outcome.passed : Outcome.none)

/** A row that becomes not applicable leaves its items in the act; one that comes back starts anew without them. */
export function setApplicable(
  document: TestDocument,
  tab: CheckTable,
  row: number,
  applies: boolean,
  isAutoFilled: boolean,
): void {
  if (applies) for (const check of checksOf(tab, row)) setOutcome(document, check, freshOutcome(isAutoFilled))
  else document[tab] = Object.assign(document[tab] ?? {}, { [row]: null })
}

/** The counterweight's governor and safety gear. */
const ofGear = [2, 4]

/** Gives both tables the rows that they lack. */
export function completeChecks(document: TestDocument, isAutoFilled: boolean, hasGear = true): void {
  for (const tab of checkTables) {
    const rows = isFilled(document[tab]) ? document[tab] : {}
    for (const [place, { checks }] of TabLi[tab].entries()) {
      const isAbsent = tab === 'safety' && !hasGear && ofGear.includes(place + 1)
      const outcomes = checks.map((_, check) => [check + 1, freshOutcome(isAutoFilled)])
      if (rows[place + 1] === undefined) rows[place + 1] = isAbsent ? null : Object.fromEntries(outcomes)
    }
    document[tab] = rows
  }
}

export const hasCounterweightGear = ({ has_lp }: Pick<ProtocolHeader, 'has_lp'>) => Number(has_lp) === 2

/** The counterweight's governor and safety gear are checked only where the lift has them. */
export function followGear(document: TestDocument, hasGear: boolean, isAutoFilled: boolean): void {
  for (const row of ofGear)
    if (isApplicable(document, 'safety', row) !== hasGear)
      setApplicable(document, 'safety', row, hasGear, isAutoFilled)
}
