/*
 * Checks the calculations of the phase-zero loop as plain functions, without opening a page. Most
 * tests run a list of cases through one function, with a message that tells which case failed.
 * Partial rows are completed by `calcRas` first, and `toMatchObject` compares only the fields that
 * a case names.
 */
import { expect, test } from '@playwright/test'
import {
  calcRas,
  checkRZclass,
  copiedDevices,
  defset,
  ofDevice,
  type Protection,
  ratioVerdict,
  withReading,
} from './overcurrent/phase-zero.ts'

test('the trip current follows the nominal current and the characteristic', () => {
  // Each case is characteristic, nominal current and expected trip current. Without a known letter
  // the factor is 12, so 'МД' at 12.5 gives 150. A letter counts only below 1000, so L at 1000
  // gives 12000 and not 30000. The stale `min` of 99 must be overwritten.
  const cases: [string, number, number][] = [
    ['B', 25, 125],
    ['', 25, 300],
    ['МД', 12.5, 150],
    ['D', 2.3, 46],
    ['L', 1000, 12_000],
    ['C', 0, 0],
  ]
  for (const [tp, nt, min] of cases) expect(calcRas({ tp, nt, min: 99 }).min, `${tp} ${nt}`).toBe(min)
})

test('a reading changes only what follows from it', () => {
  // 220 / 0.4 is 550, so this current counts as computed and goes when the voltage is emptied; 500
  // in its place counts as typed and stays.
  const measured = { az: 0.4, av: 220, ar: 550 }
  // All cases type into phase a of a C 16 device, whose `min` is 160: 550 / 16 rounds to 34.4 and
  // 550 / 160 to 3.44. In the case of another phase, the empty current of phase a is left out of
  // the smallest, so 501 / 16 gives 31.3.
  const cases: [string, Partial<Protection>, 'z' | 'v' | 'r', number, Partial<Protection>][] = [
    ['loop and voltage', { az: 0.4 }, 'v', 220, { ar: 550, min: 160, tr: 34.4, emr: 3.44 }],
    ['a loop alone', {}, 'z', 0.4, { av: 0, ar: 0, tr: 0, emr: 0 }],
    ['a typed current', { az: 0.44, av: 240 }, 'r', 500, { ar: 500, av: 240 }],
    ['a typed current without a voltage', { az: 0.44 }, 'r', 500, { ar: 500, av: 0 }],
    ['a typed current without a loop', { av: 230 }, 'r', 500, { ar: 500, av: 230 }],
    ['an emptied current', measured, 'r', 0, measured],
    ['an emptied loop', measured, 'z', 0, { ar: 0, av: 220, tr: 0 }],
    ['an edited loop', { ...measured, ar: 551 }, 'z', 0.5, { ar: 440 }],
    ['an edited loop without a voltage', { az: 0.4, ar: 550 }, 'z', 4, { ar: 0, tr: 0, emr: 0 }],
    ['the first loop beside a typed current', { ar: 550 }, 'z', 0.4, { ar: 550 }],
    ['an emptied voltage', measured, 'v', 0, { ar: 0 }],
    ['an emptied voltage beside a typed current', { ...measured, ar: 500 }, 'v', 0, { ar: 500 }],
    ['another phase', { bz: 0.44, bv: 220, br: 501 }, 'z', 0.4, { br: 501, tr: 31.3 }],
    ['nothing to replace a typed current', { ar: 500 }, 'v', 220, { ar: 500 }],
  ]
  for (const [name, before, kind, value, after] of cases)
    expect(withReading(calcRas({ tp: 'C', nt: 16, ...before }), 'a', kind, value), name).toMatchObject(after)
})

test('a picked device leaves no current and no characteristic that it lacks', () => {
  // Starting from C 16: several currents without 16 leave 0, a single one is taken, and an empty
  // list changes nothing. Of B and D the larger factor wins, hence D.
  const cases: [string[], number[], object][] = [
    [['C'], [25, 32, 40, 50], { nt: 0, tp: 'C' }],
    [['B', 'D'], [16, 20], { nt: 16, tp: 'D' }],
    [['C', 'D'], [40], { nt: 40, tp: 'C' }],
    [[], [], { nt: 16, tp: 'C' }],
  ]
  for (const [tp, tr, after] of cases)
    expect(ofDevice(calcRas({ nt: 16, tp: 'C' }), { tp, tr }), tr.join()).toEqual(after)
})

test('there is a verdict only where there is something to judge', () => {
  // With a `min` of 100 the margin is the current less 100, so these values stand on both sides of
  // the limits 17 and 27.
  const currents = [0, 116, 117, 126, 127].map((current) => checkRZclass(current, 100))
  expect(currents).toEqual([undefined, 'failed', 'warning', 'warning', 'passed'])
  expect(checkRZclass(550, 0)).toBeUndefined()
  // For C 16 with a smallest current of 170, `tr` is 10.6 and passes 3, while `emr` is 1.06 and
  // misses 1.1. A current of 1 at 100 rounds both ratios to 0 and must still fail.
  const ratios = (row: Partial<Protection>) =>
    (['tr', 'emr'] as const).map((one) => ratioVerdict(calcRas(row), one))
  expect(ratios({ ar: 550 })).toEqual([undefined, undefined])
  expect(ratios({ nt: 16 })).toEqual([undefined, undefined])
  expect(ratios({ nt: 16, tp: 'C', ar: 550, br: 170 })).toEqual(['passed', 'failed'])
  expect(ratios({ nt: 100, ar: 1 })).toEqual(['failed', 'failed'])
})

test("another lift's protocol gives its device, and never a reading", () => {
  const own = { 1: { ...defset(), ar: 320 } }
  // The own current of 320 is judged against the copied device: 320 / 16 is 20 and 320 / 160 is 2.
  const breaker = { ...defset(), to: 'ВА47', tp: 'C', nt: 16, az: 0.4, av: 220, ar: 550 }
  expect(copiedDevices(own, { 1: breaker })[1]).toMatchObject({
    to: 'ВА47',
    min: 160,
    az: 0,
    ar: 320,
    tr: 20,
    emr: 2,
  })
  // Three rows mean fuses. An own breaker with a reading is returned unchanged, while one without
  // readings gives way to all three.
  const fuses = Object.fromEntries([1, 2, 3].map((did) => [did, { ...breaker, nt: 25 }]))
  expect(copiedDevices(own, fuses)).toEqual(own)
  expect(copiedDevices({ 1: defset() }, fuses)).toMatchObject({ 3: { nt: 25, ar: 0 } })
})
