/*
 * Checks how a lift's data decide which requirements apply, and which marks a table starts with or
 * moves to. One lift with an electric drive and automatic doors serves throughout, and the first
 * test varies it by a field at a time.
 */
import { expect, test } from '@playwright/test'
import type { Marks } from './marks.ts'
import { addRequirements, isExcluded, type Lift, type Requirement, redefault } from './requirements.ts'

const lift: Lift = { maindrive: 0, door: 0, ystart: 2010 }

/**
 * Conditions, what differs in the lift, and whether it is excluded. With the year fixed at 2026, a
 * lift of 2001 is 25 years old and counts as old, one of 2002 is 24 and does not; null becomes 0
 * and so counts as old.
 */
const cases: [Partial<Requirement>, Partial<Lift>, boolean][] = [
  [{ n_elsh: 1 }, {}, true],
  [{ n_elsh: 1 }, { maindrive: '1' }, false],
  [{ n_gid: '1' }, { maindrive: 1 }, true],
  [{ n_gid: '0', n_elsh: '0', n_25: '0', n_rdoor: '0' }, {}, false],
  [{ n_25: 1 }, { ystart: 2002 }, false],
  [{ n_25: 1 }, { ystart: 2001 }, true],
  [{ n_25: 2 }, { ystart: 2002 }, true],
  [{ n_25: 2 }, { ystart: 2001 }, false],
  [{ n_25: 1 }, { ystart: null }, true],
  [{ n_rdoor: 1 }, {}, true],
  [{ n_rdoor: 1 }, { door: 1 }, false],
  [{ n_rdoor: 2 }, {}, false],
  [{ n_rdoor: 2 }, { door: 1 }, true],
]

test('the conditions of a requirement are read by value', () => {
  for (const [conditions, data, expected] of cases)
    expect(
      isExcluded({ id: 1, title: '', ...conditions }, { ...lift, ...data }, 2026),
      JSON.stringify([conditions, data]),
    ).toBe(expected)
})

/**
 * None has a condition on age, so the marks below don't depend on the current year.
 */
const requirements: Requirement[] = [
  { n_elsh: 1, def: 1 },
  { def: 1 },
  { def: 0 },
  { def: 1, status: 1 },
].map((more, place) => ({ id: place + 1, title: '', ...more }))

test('a new table is unassessed unless it is filled by default; a withdrawn requirement stays out', () => {
  const [byHand, filled]: Marks[] = [{}, {}]
  addRequirements(byHand!, requirements, lift, false)
  addRequirements(filled!, requirements, lift, true)
  expect(byHand).toEqual({ 1: null, 2: null, 3: null })
  expect(filled).toEqual({ 1: 3, 2: 1, 3: null })
})

test("marks follow the lift's data, but a failed row never does", () => {
  const after = (marks: Marks, isAutoFilled: boolean) => {
    redefault(marks, requirements, lift, isAutoFilled)
    return marks
  }
  // Row 2 applies to this lift, so its 3 is cleared to 0; row 3 keeps its 1, and 9 is no known
  // requirement.
  expect(after({ 1: 1, 2: 3, 3: 1, 9: 3 }, false)).toEqual({ 1: 3, 2: 0, 3: 1, 9: 3 })
  expect(after({ 1: null, 2: 3, 3: 3 }, true)).toEqual({ 1: 3, 2: 1, 3: 0 })
  expect(after({ 1: 2, 2: 2 }, true)).toEqual({ 1: 2, 2: 2 })
})
