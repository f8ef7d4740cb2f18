/*
 * Checks how the act of a partial inspection follows the replaced elements, the protocol's date,
 * the findings and the list of requirements. The functions change plain objects in place, so no
 * page is opened. Within a test the steps build on each other: an expectation holds only after the
 * calls above it, in that order.
 */
import { expect, test } from '@playwright/test'
import type { TestDocument } from '../document.ts'
import type { Act, Finding } from './act.ts'
import {
  completeAct,
  dropOthers,
  followCabinet,
  removeFinding,
  saveFinding,
  suspendWithFindings,
} from './partial.ts'

/**
 * The ids are text here while the marks are numbers under row keys, so the tests also cover
 * comparing `'7'` with 7.
 */
const finding = (rid: string): Finding => ({ text: 'Износ', gost: 'п. 5.1', rid, val: '0' })

test('result 3 changes only when the control cabinet comes or goes', () => {
  const act: Act = {}
  // `'17'` must not pass for the cabinet `'7'`: the list is searched for a whole element, not for
  // a digit.
  completeAct(act, { wparams: ['1', '17'], pdate: null })
  expect(act.res).toEqual({ 1: true, 2: true, 3: null, 4: null })
  followCabinet(act, { wparams: ['7'] }, { wparams: ['1'] })
  expect(act.res).toMatchObject({ 3: true, 4: null })
  // Stands for a choice made by hand. The cabinet is there before and after the next change, so
  // neither call may reset it.
  act.res![3] = false
  followCabinet(act, { wparams: ['7', '9'] }, { wparams: ['7'] })
  completeAct(act, { wparams: ['7', '9'], pdate: null })
  expect(act.res![3]).toBe(false)
  // Once the cabinet goes, the result is excluded with null, even though it was negative.
  followCabinet(act, { wparams: ['9'] }, { wparams: ['7', '9'] })
  expect(act.res![3]).toBe(null)
})

test("the deadline waits for the protocol's date, and is set anew only if it lies before that", () => {
  const act: Act = {}
  // One act passes through all dates. December 29 plus 5 days gives January 3; the same day keeps
  // it, January 4 is past it and gives January 9, and the earlier December 1 changes nothing.
  const deadlines = [null, '2026-12-29', '2027-01-03 00:00:00', '2027-01-04', '2026-12-01'].map((pdate) => {
    completeAct(act, { wparams: [], pdate })
    return act.deftime
  })
  expect(deadlines).toEqual([undefined, '2027-01-03', '2027-01-03', '2027-01-09', '2027-01-09'])
})

test('findings keep their keys, and the marks and the recommendations follow them', () => {
  const document: TestDocument = { tab2: { 7: 1, 8: 1 }, act: { crit: [] } }
  // The first two are equal but separate objects. Removal goes by identity, so only one leaves,
  // and row 7 stays failed because the other still names it.
  const [first, second, moved] = [finding('7'), finding('7'), finding('8')]
  for (const one of [first, second]) saveFinding(document, one)
  removeFinding(document, first)
  expect(document).toEqual({
    tab2: { 7: 2, 8: 1 },
    act: { crit: { 2: second }, recomend: { 1: true, 2: false, txt: '' } },
  })
  // The replacement takes over key 2, fails row 8 and lets row 7 conform again.
  saveFinding(document, moved, second)
  expect(document).toMatchObject({ tab2: { 7: 1, 8: 2 }, act: { crit: { 2: moved } } })
  removeFinding(document, moved)
  expect(document).toMatchObject({ tab2: { 8: 1 }, act: { recomend: { 1: false, 2: true } } })
})

test('a draft keeps the marks and the findings of the present requirements alone; an empty list drops nothing', () => {
  const document: TestDocument = {
    tab2: { 1: 2, 10: 2, 11: 3 },
    act: { crit: { 1: finding('1'), 2: finding('10'), 3: finding('0') } },
  }
  // A copy is needed because `dropOthers` changes the document itself.
  const before = structuredClone(document)
  dropOthers(document, [])
  expect(document).toEqual(before)
  // Ids match as numbers, whether 10 or `'11'`. Row 1 goes with its finding, the finding with
  // `rid` 0 stays since it names no requirement, and 12 gains no mark.
  dropOthers(
    document,
    [10, '11', 12].map((id) => ({ id, title: '' })),
  )
  expect(document.tab2).toEqual({ 10: 2, 11: 3 })
  expect(document.act?.crit).toEqual({ 2: finding('10'), 3: finding('0') })
})

test('the boxes stay as the user has ticked them, but an act with findings opens as "suspend"', () => {
  const extended = { 1: false, 2: true, txt: '' }
  const acts: Act[] = [
    { recomend: { 1: true, 2: false, txt: 'x' } },
    { crit: { 1: finding('7') } },
    { crit: { 1: finding('7') }, recomend: extended },
  ]
  // Only the second act lacks a recommendation, so it alone is given one from its findings.
  for (const act of acts) completeAct(act, { wparams: ['1'], pdate: null })
  const suspended = { 1: true, 2: false }
  expect(acts.map(({ recomend }) => recomend)).toMatchObject([suspended, suspended, extended])
  // This call overrides the user's choice in the third act, while the first has no findings and is
  // left as it is.
  for (const act of acts) suspendWithFindings({ act })
  expect(acts.map(({ recomend }) => recomend)).toMatchObject([suspended, suspended, suspended])
})
