/*
 * Draws the insulation table, one row per entry of `circuits`, and writes what is typed into the
 * protocol's block. Rows are keyed by the circuit's place counted from 1, so `fresh`, `rowName`
 * and `view` must number them alike. Every input stores through the row's one `store`, which also
 * marks the row as typed by hand.
 */
import type { OpenProtocol } from '../../open-protocol.ts'
import { table } from '../table.ts'
import { circuits, pairs } from './circuits.ts'
import { describedBy } from './described.ts'
import { Inputs } from './inputs.ts'
import { type Column, measurementTable } from './measurement-table.ts'
import { storedNumber } from './readings.ts'

/** `n` is the test voltage, `d` the least resistance allowed; 0 is "not given". */
type NumberField = 'n' | 'd' | (typeof pairs)[number][0]

interface Circuit extends Partial<Record<NumberField, number>> {
  /** The cable's mark and cross-section. */
  m: string
  /** 1 once a cell was typed by hand. */
  ch: number
}

declare module '../../document/document.ts' {
  interface TestDocument {
    /** The resistance of the insulation, by circuit. */
    caeit?: Record<string, Circuit>
    /** Which tables the document has. */
    tlx?: Record<string, boolean>
  }
}

const group = 'Сопротивление изоляции, (МОм)'

const numberColumns: (Column & { dt: NumberField; label: string })[] = [
  { dt: 'n', heading: 'Напр. мегаомметра при испытании (В)', label: 'Напр., В' },
  { dt: 'd', heading: 'Допус-тимое', label: 'Допуст., МОм', group },
  ...pairs.map(([dt, heading]) => ({ dt, heading, label: heading, group })),
]

const columns: Column[] = [
  { heading: '№ п/п', kind: 'number' },
  { heading: 'Наименование цепей и обмоток электрических машин', kind: 'name' },
  { heading: 'Марка, сечение провода, кабеля (мм)', kind: 'wide' },
  ...numberColumns,
]

/** Numbers from here on are not stored. */
const limit = 1_000_000

/**
 * The zeros come from `numberColumns`, so a new entry in `pairs` gets its column and its empty
 * value together.
 */
const emptyCircuit = (): Circuit => ({
  m: '',
  ...Object.fromEntries(numberColumns.map(({ dt }) => [dt, 0])),
  ch: 0,
})

/** The resistance of the insulation. */
export default (protocol: OpenProtocol) => {
  const inputs = new Inputs(protocol, 'caeit')

  function row(block: Record<string, Circuit>, name: string, did: number) {
    const store = (typed: Partial<Circuit>) => {
      // The order of the spreads matters: zeros complete a missing or partial row, stored values
      // replace them, and the typed field wins over both.
      block[did] = { ...emptyCircuit(), ...block[did], ...typed, ch: 1 }
    }
    const cable = inputs.text({
      did,
      dt: 'm',
      label: `${name}: марка и сечение`,
      value: block[did]?.m,
      store: (m) => store({ m }),
    })
    const numbers = numberColumns.map(({ dt, label }) =>
      inputs.number({
        did,
        dt,
        label: `${name}: ${label}`,
        value: storedNumber(block[did]?.[dt]) || undefined,
        // An emptied input arrives as undefined and is stored as 0, like a negative number or one
        // from `limit` on: 999999 stays, 1000000 becomes 0 and the input is empty once it is left.
        store: (value = 0) => store({ [dt]: value > 0 && value < limit ? value : 0 }),
      }),
    )
    return { did, cells: [did, name, cable, ...numbers] }
  }

  return table(protocol, {
    key: 'caeit',
    fresh: () => Object.fromEntries(circuits.map((_, place) => [place + 1, emptyCircuit()])),
    rowName: (row) => circuits[Number(row) - 1],
    complete() {
      const { document } = protocol
      // Spreading keeps the flags of the other tables, and once the flag is set a repeated call
      // changes nothing.
      if (!document.tlx?.caeit) document.tlx = { ...document.tlx, caeit: true }
    },
    copied: (own, source) => describedBy(own, source, ['m', 'n', 'd'], emptyCircuit),
    view: (block) =>
      measurementTable({
        name: 'caeit',
        columns,
        rows: circuits.map((name, place) => row(block, name, place + 1)),
      }),
  })
}
