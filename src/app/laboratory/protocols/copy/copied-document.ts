import { followVisualCheck, rebuildResults, type TestedLift } from '../document/assessment/result-texts.ts'
import { isFilled, type TestDocument, takeOlderKey } from '../document/document.ts'
import { pairs } from '../tables/measurements/circuits.ts'
import { calcRas, defset, type Protection, phases } from '../tables/measurements/overcurrent/phase-zero.ts'
import { storedNumber } from '../tables/measurements/readings.ts'

/** Key of a table → the key under which older documents hold it. */
export type OlderKeys = Record<string, string>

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

function cloned(document: TestDocument, olderKeys: OlderKeys): TestDocument {
  const clone = JSON.parse(JSON.stringify(document))
  for (const [key, older] of Object.entries(olderKeys)) takeOlderKey(clone, key, older)
  return clone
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
  const [copy, source] = [cloned(own, olderKeys), cloned(sent, olderKeys)]
  for (const name of names) {
    const [key = '', parameter] = name.split('.')
    const measured = measuredTables[key]
    if (parameter && !source.main) return
    if (parameter) copy.main = { ...copy.main, [parameter]: Reflect.get(source.main ?? {}, parameter) }
    else
      copy[key] = measured ? withOwnReadings(measured, rowsIn(copy[key]), rowsIn(source[key])) : source[key]
  }
  // The result texts speak of this protocol's checks, whichever of them were copied.
  if (own.safety && names.some((name) => ['safety', 'elv', 'act'].includes(name))) rebuildResults(copy, lift)
  followVisualCheck(copy)
  return copy
}
