/*
 * Checks that the act, the marks in `tab2` and the visual items stay in step while findings of a
 * periodic inspection are added, replaced and removed, and that results follow the lift's drive.
 * Most tests begin with `started`, which completes a small document the way an opened one is
 * completed. The steps of a test share that document, so their order matters.
 */
import { expect, test } from '@playwright/test'
import type { TestDocument } from '../document.ts'
import type { Finding, Results } from './act.ts'
import { addFinding, completeAct, followDrive, removeFinding, replaceFinding } from './periodic.ts'
import { setResult, toggleExclusion } from './results.ts'

/**
 * Hints 1 and 2 point at the same visual item, once as a number and once as text; the first test
 * needs them to count as one.
 */
const hints = [
  { id: 1, title: '', visualelka: 4 },
  { id: 2, title: '', visualelka: '4' },
  { id: 3, title: '', visualelka: 5 },
]

/**
 * Row 12 is shared by default, and `val` 0 means no hint, so such a finding touches no visual
 * item.
 */
const finding = (text: string, val = 0): Finding => ({ text, gost: 'п. 5.1', rid: 12, val })

/**
 * `act` is passed twice as the same object, so what is filled in on it shows up in the document.
 */
function started(lift = { gost: 0, maindrive: 0 }, act = {}): TestDocument {
  const document = { tab2: { 12: null }, visualelka: { 4: true, 5: true }, act }
  completeAct(document, act, lift)
  return document
}

test('a row and a visual item are cleared only when no finding of either list points at them', () => {
  const document = started()
  addFinding(document, 'def', finding('first', 1), hints)
  addFinding(document, 'def', finding('second'), hints)
  addFinding(document, 'crit', finding('third', 2), hints)
  // All three findings hold row 12, but only the first and the third hold visual item 4.
  expect(document).toMatchObject({ tab2: { 12: 2 }, visualelka: { 4: false }, act: { res: { 1: false } } })
  removeFinding(document, 'def', 0, hints)
  expect(document).toMatchObject({ tab2: { 12: 2 }, visualelka: { 4: false } })
  // With the last violation gone, result 1 turns positive and item 4 is released; row 12 is still
  // held by the second finding.
  removeFinding(document, 'crit', 0, hints)
  expect(document).toMatchObject({ tab2: { 12: 2 }, visualelka: { 4: true }, act: { res: { 1: true } } })
  // Key 0 again: the list closed up when the first defect was removed.
  removeFinding(document, 'def', 0, hints)
  expect(document).toMatchObject({ tab2: { 12: 1 }, act: { def: [], crit: [] } })

  addFinding(document, 'def', finding('first'), hints)
  // Releasing a row resets only a failed mark (2), so 3 survives the removal.
  document.tab2![12] = 3
  removeFinding(document, 'def', 0, hints)
  expect(document.tab2![12], 'changed by hand since').toBe(3)
})

test('an equal finding is not added twice; a changed one takes its marks along', () => {
  const document = started()
  // Had the duplicate been stored, it would still hold item 4 after the replacement, and the
  // expected true would not come.
  for (const _ of [1, 2]) addFinding(document, 'def', finding('first', 1), hints)
  replaceFinding(document, 'def', 0, finding('changed', 3), hints)
  expect(document).toMatchObject({
    tab2: { 12: 2 },
    visualelka: { 4: true, 5: false },
    act: { def: [{ text: 'changed' }] },
  })
  // The same hint with another requirement moves the mark from row 12 to row 13 and leaves item 5
  // failed.
  replaceFinding(document, 'def', 0, { ...finding('changed', 3), rid: 13 }, hints)
  expect(document).toMatchObject({ tab2: { 12: 1, 13: 2 }, visualelka: { 5: false } })
})

test('an older act is completed, and has no positive result beside a violation', () => {
  expect(started(undefined, { crit: [finding('first')] }).act?.res).toMatchObject({ 1: false, 2: true })
  // The null entry and the keys survive completion; only the real entry gets its missing texts and
  // days.
  expect(started(undefined, { def: { 1: null, 3: { rid: 12 } } }).act?.def).toEqual({
    1: null,
    3: { rid: 12, text: '', gost: '', fixdays: '5' },
  })
})

for (const [gost, traction, hydraulic] of [
  [0, 6, 7],
  [1, 3, 4],
] as const)
  test(`family ${gost}: the act has the test of the lift's own drive`, () => {
    const res = started({ gost, maindrive: 1 }).act!.res!
    expect([res[traction], res[hydraulic]]).toEqual([null, true])
    followDrive(res, { gost, maindrive: 0 })
    expect([res[traction], res[hydraulic]]).toEqual([true, null])
    // A negative result is not empty, so saving the same drive again must not turn it positive.
    res[traction] = false
    followDrive(res, { gost, maindrive: 0 })
    expect(res[traction], 'the same drive, saved again').toBe(false)
  })

test('of two partners exactly one is excluded, and a row comes back with the state of its switch', () => {
  // Row 6 counts and 7 is excluded. Toggling 7 swaps them, with 7 coming back as false; toggling
  // again restores true for 6.
  const res: Results = { 6: true, 7: null }
  const switches = {}
  toggleExclusion(res, 7, switches, 6)
  expect(res).toEqual({ 6: null, 7: false })
  toggleExclusion(res, 7, switches, 6)
  expect(res).toEqual({ 6: true, 7: null })
  // Giving the excluded row a result brings it back and excludes its partner.
  setResult(res, 7, true, switches, 6)
  expect(res).toEqual({ 6: null, 7: true })
})
