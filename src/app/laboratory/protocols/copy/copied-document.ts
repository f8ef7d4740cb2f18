import { allFindings, markRow } from '../document/act/act.ts'
import { type AssessmentAct, actOf, itemsOf, swapItem } from '../document/assessment/act.ts'
import { checksOf, checkTables, itemOf, Outcome, outcomeOf } from '../document/assessment/checks.ts'
import { markSources } from '../document/assessment/items.ts'
import { completeResults, genRes, type TestedLift } from '../document/assessment/result-texts.ts'
import {
  type Assessed,
  type Catalogue,
  type Contradiction,
  contradictions,
  linesOf,
} from '../document/contradictions.ts'
import { isFilled, type OlderKeys, parsed, type TestDocument } from '../document/document.ts'
import { chooseParameter, isSwitch, type MainParameters } from '../document/main-parameters.ts'
import { Mark, type Marks } from '../document/marks.ts'
import { isVisualCheckBegun } from '../document/visual-check.ts'
import { pairs } from '../tables/measurements/circuits.ts'
import { calcRas, defset, type Protection, phases } from '../tables/measurements/overcurrent/phase-zero.ts'
import { storedNumber } from '../tables/measurements/readings.ts'

type Rows = Record<string, object>

interface MeasuredTable {
  /** What describes the installation. All else is a reading, follows from one, or marks one. */
  described: string[]
  readings: string[]
  empty: object
  /** Whether the rows of both can be laid over each other. */
  fits?(own: Rows, source: Rows): boolean
  computed?(row: Partial<Protection>): object
}

const insulation = pairs.map(([name]) => name)

const measuredTables: Record<string, MeasuredTable> = {
  caeit: {
    described: ['m', 'n', 'd'],
    readings: insulation,
    empty: { m: '', n: 0, d: 0, ...Object.fromEntries(insulation.map((name) => [name, 0])), ch: 0 },
  },
  grounding: { described: ['c'], readings: ['z'], empty: { c: 0, z: 0, ch: 0 } },
  overcurrent: {
    described: ['to', 'tp', 'nt'],
    readings: phases.flatMap((phase) => [`${phase}z`, `${phase}v`, `${phase}r`]),
    empty: defset(),
    fits: (own, source) => '2' in own === '2' in source,
    computed: calcRas,
  },
}

const rowsIn = (block: unknown): Rows =>
  Object.fromEntries(Object.entries(isFilled(block) ? block : {}).filter(([, row]) => isFilled(row)))

/** The source's installation with the protocol's own readings, and never with the source's. */
function withOwnReadings(table: MeasuredTable, own: Rows, source: Rows): Rows | undefined {
  const { described, readings, empty, fits = () => true, computed = (row) => row } = table
  const isMeasured = (row: object) => readings.some((name) => storedNumber(Reflect.get(row, name)) > 0)
  const measured = Object.fromEntries(Object.entries(own).filter(([, row]) => isMeasured(row)))
  if (isFilled(measured) && !(isFilled(source) && fits(own, source))) return own
  if (!Object.keys(source).length) return
  const rows = Object.entries(source).map(([key, row]) => {
    // What the source leaves empty takes nothing from a row that was measured.
    const taken = Object.entries(row).filter(
      ([name, value]) => described.includes(name) && (value || !measured[key]),
    )
    return [key, computed({ ...empty, ...measured[key], ...Object.fromEntries(taken) })]
  })
  return { ...measured, ...Object.fromEntries(rows) }
}

/**
 * A new document: the protocol's own with the named tables and main parameters (`main.…`) of the source. Nothing when
 * the source lacks what is needed.
 */
export function copiedDocument(
  own: TestDocument,
  sent: TestDocument | null | undefined,
  names: string[],
  lift: TestedLift,
  olderKeys: OlderKeys = {},
): TestDocument | undefined {
  if (!isFilled(sent)) return
  const cloned = (document: TestDocument) => parsed(JSON.stringify(document), olderKeys)
  const [copy, source] = [cloned(own), cloned(sent)]
  for (const name of names) {
    const [key = '', parameter] = name.split('.')
    const measured = measuredTables[key]
    if (parameter && !source.main) return
    if (parameter) copyParameter(copy, source.main ?? {}, parameter, names)
    else
      copy[key] = measured ? withOwnReadings(measured, rowsIn(copy[key]), rowsIn(source[key])) : source[key]
  }
  // Marks and act may come from different protocols now: what a finding names does not conform.
  if (own.safety) reconcileAssessment(copy, { own, source }, names, lift)
  else for (const finding of allFindings(copy)) markRow(copy, finding, Mark.fails)
  return copy
}

/** A switch that comes without its table switches the lift's own. */
function copyParameter(copy: TestDocument, main: MainParameters, name: string, copied: string[]): void {
  const value: unknown = Reflect.get(main, name)
  const isNew = Number(value) > 0 && Number(value) !== Number(Reflect.get(copy.main ?? {}, name))
  if (isNew && isSwitch(name) && !copied.includes(name)) chooseParameter(copy, name, Number(value), false)
  else copy.main = { ...copy.main, [name]: value }
}

/** What was found on this lift, and the copy no longer says. */
export function lostIn(
  copy: TestDocument,
  own: TestDocument,
  record: Assessed,
  catalogue?: Catalogue,
): string[] {
  const found = (document: TestDocument): Contradiction[] => [
    ...[...allFindings(document), ...itemsOf(document)].map(({ text }) => ({ by: 'finding' as const, text })),
    ...contradictions(document, record, catalogue).filter(
      ({ by }) => by !== 'open' && (by !== 'visual' || isVisualCheckBegun(document)),
    ),
  ]
  const kept = found(copy).map(({ text }) => text)
  const lost = new Map(found(own).map((one) => [one.text, one]))
  return linesOf([...lost.values()].filter(({ text }) => !kept.includes(text)))
}

const markTables = ['techdoc', 'requirements', 'sedentary', 'fire'] as const

/** The conclusion and the result texts speak of this lift, whichever of its tables were copied. */
function reconcileAssessment(
  copy: TestDocument,
  { own, source }: Record<'own' | 'source', TestDocument>,
  names: string[],
  lift: TestedLift,
): void {
  const isCopied = (...keys: string[]) => keys.some((key) => names.includes(key))
  if (isCopied('act')) {
    const { NumAct, DateAct, res_ub, res_isp, res_visual }: AssessmentAct = own.act ?? {}
    Object.assign(actOf(copy), {
      NumAct,
      DateAct,
      res_ub,
      res_isp,
      res_visual,
      res_assessment: undefined,
      res_extend: undefined,
    })
  }
  // A failed check keeps its item, whichever protocol the act comes from.
  for (const check of checkTables.flatMap((tab) => checksOf(tab)))
    if (outcomeOf(copy, check) > Outcome.passed)
      swapItem(
        copy,
        itemOf(copy, check),
        itemOf(isCopied(check.tab) ? source : own, check) ?? itemOf(copy, check),
      )
  const marks = new Map<string, Marks | undefined>(markTables.map((key) => [key, copy[key]]))
  markSources(copy, {
    lift,
    marksOf: (tab) => marks.get(tab),
    visualItemOf: () => 0,
  })
  for (const table of checkTables) if (isCopied(table, 'act')) genRes(copy, table, lift)
  completeResults(copy, lift)
}
