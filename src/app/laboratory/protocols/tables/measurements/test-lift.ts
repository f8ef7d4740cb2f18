/*
 * Lists the quantities of `testedQuantities`, each with a number input and a note, stored under
 * its place in the list counted from 1. `complete` gives every quantity an entry, and `row` draws
 * the inputs, whose changes go through one `store` that merges them into that entry.
 */
import { Standard } from '../../../codes.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { table } from '../table.ts'
import { Inputs } from './inputs.ts'
import { type Column, measurementTable } from './measurement-table.ts'
import { storedNumber } from './readings.ts'
import { testedQuantities } from './tested-quantities.ts'

interface TestValue {
  /** What was measured; empty or 0 is "not measured". */
  v: number | ''
  /** A note. */
  p: string
  /** 1 once the row was typed by hand. */
  c: number
}

declare module '../../document/document.ts' {
  interface TestDocument {
    /** What was measured while the lift was tested, by quantity. */
    testLift?: Record<string, TestValue>
  }
}

const notMeasured: TestValue = { p: '', v: '', c: 0 }

/** Only the newer family of standards asks for it. */
const emergencyLighting = 12

const columns: Column[] = [
  { heading: '№', kind: 'number' },
  { heading: 'Величина' },
  { heading: 'Измеренный параметр', kind: 'name' },
  { heading: 'Примечание' },
]

/** The data of the lift's tests. */
export default (protocol: OpenProtocol) => {
  const inputs = new Inputs(protocol, 'testLift')

  function row(block: Record<string, TestValue>, name: string, did: number) {
    const stored = block[did] ?? notMeasured
    const store = (typed: Partial<TestValue>) => {
      // Later spreads win: a typed note keeps the measured value and the other way round. The
      // entry is read again at this moment, not taken from `stored`, so an edit made since the
      // last drawing isn't lost.
      block[did] = { ...notMeasured, ...block[did], ...typed, c: 1 }
    }
    const value = inputs.number({
      did,
      dt: 'v',
      label: name,
      placeholder: 'значение',
      value: storedNumber(stored.v) || undefined,
      // Clearing the input stores 0, which is drawn as an empty field again.
      store: (v = 0) => store({ v }),
    })
    const note = inputs.text({
      did,
      dt: 'p',
      label: `${name}: примечание`,
      placeholder: 'примечание',
      value: stored.p,
      store: (p) => store({ p }),
    })
    // The row is only hidden: its entry stays in the block and the other rows keep their numbers.
    const hidden = did === emergencyLighting && protocol.record.gost === Standard.gost53780
    return { did, cells: [`${did}.`, value, name, note], hidden }
  }

  return table(protocol, {
    key: 'testLift',
    fresh: () => ({}),
    rowName: (row) => testedQuantities[Number(row) - 1],
    complete(block) {
      // Keys start at 0 and rows at 1, so place 0 fills row 1. Existing entries are kept, and each
      // new one is its own copy, so that `notMeasured` is never shared between rows.
      for (const place of testedQuantities.keys()) block[place + 1] ??= { ...notMeasured }
    },
    view: (block) =>
      measurementTable({
        name: 'testLift',
        columns,
        rows: testedQuantities.map((name, place) => row(block, name, place + 1)),
      }),
  })
}
