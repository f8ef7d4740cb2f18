/*
 * Checks the printed tables in two ways. The first test feeds small hand-made readings to the
 * table builders and compares the resulting rows as text; it needs no firm. The second builds a
 * firm over the loaded modules, prints whole protocols and acts, and searches their JSON for
 * traces of missing values.
 */
import { expect, test } from '@playwright/test'
import type { Block } from '#server/documents/content.ts'
import { Firm } from '#server/engine/firm.ts'
import { loadModules } from '#server/modules.ts'
import { actText, protocolText } from './document.ts'
import { earthing, insulation, liftTests, phaseZero, technicalRecords } from './measurements.ts'

/**
 * Looks at the first block alone. A block without rows comes back unchanged, so an expected value
 * may also be a plain string.
 */
const rowsIn = ([block]: Block[]) =>
  typeof block === 'object' && 'rows' in block ? block.rows.map((row) => row.join(' ')) : block

/**
 * In the insulation case row 2 drops out because its sole reading is 0; row 1 stays for 431.5, and
 * its `bc: 0` prints as a dash.
 */
const cases: [table: string, printed: Block[], expected: string[] | string][] = [
  [
    'insulation',
    insulation({ 1: { m: 'ПВ3', n: 1000, d: 1, ab: 431.5, bc: 0 }, 2: { m: 'ПВ3', n: 1000, ab: 0 } }),
    ['От линии питания автомата ввода ПВ3 1000 1 431,5 — — — — — — — — —'],
  ],
  ['earthing', earthing({ 1: { c: 2, z: 0 }, 2: { c: 0, z: 0 } }), ['Нулевой провод ввода 2 —']],
  [
    'a breaker',
    phaseZero({ 1: { to: 'ВА47-29', tp: 'C', nt: 16, az: 0.4, av: 220, ar: 550 } }),
    ['A-L1 Автомат силовой ВА47-29 C 16 0,4 220 550'],
  ],
  [
    'fuses',
    phaseZero({ 1: { nt: 10, az: 0.4, bz: 9 }, 2: { nt: 20, bz: 0.5 }, 3: {} }),
    ['A-L1 Предохранитель 10 0,4 — —', 'B-L2 Предохранитель 20 0,5 — —'],
  ],
  [
    'stops, where 0 is a reading',
    technicalRecords({ tou: { 1: { z: -1 }, 2: { z: 0 } } }, 3),
    ['2 0 — — — — — —'],
  ],
  ['nothing measured', liftTests({ 1: { v: '', p: '', c: 0 } }), 'Измерения не внесены.'],
]

test('a table prints the readings that somebody has typed, and no others', () => {
  for (const [table, printed, expected] of cases) expect(rowsIn(printed), table).toEqual(expected)
})

test('every kind of protocol and act prints without a missing caption or value', async () => {
  const firm = new Firm(await loadModules())
  // JSON writes an undefined array item as null, so the pattern catches that too.
  for (const id of [2, 4, 6, 16, 26, 36])
    for (const text of [protocolText(firm, id), actText(firm, id)])
      expect(JSON.stringify(text), `protocol ${id}`).not.toMatch(/undefined|null|NaN|\[object/)
})
