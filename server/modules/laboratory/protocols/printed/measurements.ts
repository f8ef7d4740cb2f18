/*
 * Draws the tables of measured values. Each function pairs a fixed list of names with the entries
 * stored for them and splits a row into descriptive cells and readings. The shared helper then
 * keeps the rows that have readings and joins the two parts into one. That split matters: a cell
 * placed among the names is printed but cannot by itself keep a row.
 */
import { circuits, pairs } from '#app/laboratory/protocols/tables/measurements/circuits.ts'
import { earthingPoints } from '#app/laboratory/protocols/tables/measurements/earthing-points.ts'
import { testedQuantities } from '#app/laboratory/protocols/tables/measurements/tested-quantities.ts'
import type { Block, Value } from '#server/authoring.ts'
import type { Column } from '#server/documents/content.ts'
import { stopReadings } from './captions.ts'
import { fieldsOf, hasReadings, reading, written } from './values.ts'

/** The rows that hold a reading; nothing is printed for the others. */
function measured(columns: Column[], rows: { name: string[]; readings: string[] }[]): Block[] {
  const found = rows.filter(({ readings }) => hasReadings(readings))
  // With no measured row left, a sentence takes the place of the table.
  if (!found.length) return ['Измерения не внесены.']
  return [{ columns, rows: found.map(({ name, readings }) => [...name, ...readings]) }]
}

export function insulation(block: Value | undefined): Block[] {
  const rows = circuits.map((name, place) => {
    // m, n and d describe the circuit; what remains in row are the readings, keyed by pair of
    // wires. A circuit with only its cable and voltages filled in is therefore not printed.
    const { m, n, d, ...row } = fieldsOf(fieldsOf(block)[place + 1])
    return {
      name: [name, written(m), reading(n), reading(d)],
      readings: pairs.map(([pair]) => reading(row[pair])),
    }
  })
  const columns = [
    { heading: 'Цепь', share: 4 },
    { heading: 'Провод, кабель', share: 2 },
    { heading: 'Напр., В', share: 1.2 },
    { heading: 'Доп., МОм', share: 1.2 },
    ...pairs.map(([, heading]) => ({ heading })),
  ]
  return measured(columns, rows)
}

export function earthing(block: Value | undefined): Block[] {
  const rows = Object.entries(earthingPoints).map(([key, name]) => {
    const { c, z } = fieldsOf(fieldsOf(block)[key])
    return { name: [name], readings: [reading(c), reading(z)] }
  })
  const columns = [
    { heading: 'Заземленное оборудование', share: 3 },
    { heading: 'Проверено контактов' },
    { heading: 'Сопротивление, Ом' },
  ]
  return measured(columns, rows)
}

const phases = { a: 'A-L1', b: 'B-L2', c: 'C-L3' }

/** A breaker protects all three phases, a fuse one. */
export function phaseZero(block: Value | undefined): Block[] {
  const stored = fieldsOf(block)
  // The presence of an entry "2" is what tells fuses from a breaker, since a breaker has only
  // entry "1".
  const hasFuses = '2' in stored
  const rows = Object.entries(phases).map(([phase, name], place) => {
    // With a breaker all phases read entry 1; with fuses each reads its own. The reading's key
    // starts with the phase letter, so for fuses the second phase takes bz, bv and br from entry
    // 2.
    const row = fieldsOf(stored[hasFuses ? place + 1 : 1])
    const device = [hasFuses ? 'Предохранитель' : 'Автомат силовой', written(row.to), written(row.tp)]
    return {
      name: [name, device.filter(Boolean).join(' '), reading(row.nt)],
      readings: ['z', 'v', 'r'].map((kind) => reading(row[phase + kind])),
    }
  })
  const columns = [
    { heading: 'Фаза' },
    { heading: 'Аппарат защиты', share: 3 },
    { heading: 'Номин. ток, А' },
    { heading: 'Сопротивление, Ом', share: 1.3 },
    { heading: 'Напряжение, В', share: 1.3 },
    { heading: 'Ток замыкания, А', share: 1.3 },
  ]
  return measured(columns, rows)
}

/** Here 0 is a reading too. */
export function technicalRecords(block: Value | undefined, stops: number): Block[] {
  const stored = fieldsOf(block)
  // Readings are stored by kind and then by stop, and are turned here into one row per stop. If
  // stops is not a number the length becomes 0, and the text about missing measurements is
  // printed.
  const rows = Array.from({ length: stops }, (_, place) => ({
    name: [String(place + 1)],
    readings: Object.keys(stopReadings).map((kind) =>
      reading(fieldsOf(fieldsOf(stored[kind])[place + 1]).z, -1),
    ),
  }))
  // The headings come from the same object as the readings' keys, which keeps the columns aligned.
  const headings = ['Остановка', ...Object.values(stopReadings)]
  return measured(
    headings.map((heading) => ({ heading })),
    rows,
  )
}

export function liftTests(block: Value | undefined): Block[] {
  const rows = testedQuantities.map((name, place) => {
    // The remark p goes with the name, so a quantity that has a remark but no measured value is
    // left out.
    const { v, p } = fieldsOf(fieldsOf(block)[place + 1])
    return { name: [name, written(p)], readings: [reading(v)] }
  })
  const columns = [
    { heading: 'Величина', share: 4 },
    { heading: 'Примечание', share: 2 },
    { heading: 'Измерено' },
  ]
  return measured(columns, rows)
}
