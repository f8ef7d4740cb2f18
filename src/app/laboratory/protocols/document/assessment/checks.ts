import type { ProtocolHeader } from '../../record.ts'
import { isFilled, type TestDocument } from '../document.ts'
import { type ActItem, itemsOf, swapItem } from './act.ts'
import { type CheckTable, TabLi } from './check-texts.ts'

/** Check → outcome; null where the lift's design has no such device. */
type Outcomes = Record<string, number> | null

/** By row. */
type Checks = Record<string, Outcomes>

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

const itemOf = (document: TestDocument, check: Check) =>
  itemsOf(document).findLast((item) => isRaisedBy(item, check))

/** Those that the lift's design doesn't exclude. */
export const applicableChecks = (document: TestDocument, tab: CheckTable): Check[] =>
  checksOf(tab).filter(({ row }) => isApplicable(document, tab, row))

/** A lift to which no check of either table applies has not been tested. */
export const isTestable = (document: TestDocument) =>
  checkTables.some((tab) => applicableChecks(document, tab).length > 0)

/** Adds an item to the act for each failed check of a row, and removes those of its other checks. */
function raiseItems(document: TestDocument, tab: CheckTable, row: number, crit = 9): void {
  for (const check of checksOf(tab, row)) {
    const [val, old] = [outcomeOf(document, check), itemOf(document, check)]
    // An item that the user has edited is kept as long as the outcome is the same.
    if (Number(old?.val) === val) continue
    const text = val > Outcome.passed ? check.outcomes[val - 1] : undefined
    const raised = { tab, tv: row, tn: String(check.number), val, crit, days: 0, mod: 'tIsp', gost: '' }
    swapItem(document, old, text ? { ...raised, text } : undefined)
  }
}

export function setOutcome(document: TestDocument, check: Check, code: number, crit?: number): void {
  const { tab, row, number } = check
  setRow(document, tab, row, { ...document[tab]?.[row], [number]: code }, crit)
}

/** A row that becomes not applicable takes its items out of the act; one that comes back starts anew. */
export function setApplicable(
  document: TestDocument,
  tab: CheckTable,
  row: number,
  applies: boolean,
  isAutoFilled: boolean,
): void {
  setRow(document, tab, row, applies ? freshRow(tab, row, isAutoFilled) : null)
}

function setRow(
  document: TestDocument,
  tab: CheckTable,
  row: number,
  outcomes: Outcomes,
  crit?: number,
): void {
  document[tab] = Object.assign(document[tab] ?? {}, { [row]: outcomes })
  raiseItems(document, tab, row, crit)
}

const freshRow = (tab: CheckTable, row: number, isAutoFilled: boolean): Outcomes =>
  Object.fromEntries(
    checksOf(tab, row).map(({ number }) => [number, isAutoFilled ? Outcome.passed : Outcome.none]),
  )

/** The counterweight's governor and safety gear. */
const ofGear = [2, 4]

/** Adds the rows that either table lacks. */
export function completeChecks(document: TestDocument, isAutoFilled: boolean, hasGear = true): void {
  for (const tab of checkTables) {
    const rows = isFilled(document[tab]) ? document[tab] : {}
    for (const { row } of checksOf(tab)) {
      const isAbsent = tab === 'safety' && !hasGear && ofGear.includes(row)
      if (rows[row] === undefined) rows[row] = isAbsent ? null : freshRow(tab, row, isAutoFilled)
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
