/*
 * Checks which kinds of holdings block leaving, closing and discarding, and how edits are let go
 * and taken back. The holdings live in a set shared by the whole module, so each test ends its
 * visits to leave none behind.
 */
import { expect, test } from '@playwright/test'
import { editsNow, hasEdits, holds, isWindowHeld, isWorthKeeping, letGo, takeBackEdits } from './unsaved.ts'
import { Visit } from './visit.ts'

test('edits hold page and window, running work the window, the rest waits behind the lock screen', () => {
  for (const [degree, ...expected] of [
    ['edits', true, true, true],
    ['work', false, true, false],
    ['rest', false, false, true],
  ] as const) {
    const visit = new Visit()
    let isThere = false
    const answers = () => [hasEdits(), isWindowHeld(), isWorthKeeping()]
    // The callback is asked anew at each check, so changing the flag is enough.
    holds(visit, () => isThere, degree)
    expect(answers(), degree).toEqual([false, false, false])
    isThere = true
    expect(answers(), degree).toEqual(expected)
    visit.end()
    expect(answers(), degree).toEqual([false, false, false])
  }
})

test('a dialog asks for what is within it, and only what the user was asked about is let go', () => {
  const [page, dialog] = [new Visit(), new Visit()]
  holds(dialog.inner().inner(), () => true)
  expect([hasEdits(dialog), hasEdits(page)]).toEqual([true, false])
  // This list is taken before the page registers its edits, so letGo leaves those untouched.
  const asked = editsNow()
  holds(page, () => true)
  letGo(asked)
  expect([hasEdits(dialog), hasEdits(page)]).toEqual([false, true])
  // Clears the mark on every holding, so the dialog's edits count again.
  takeBackEdits()
  expect(hasEdits(dialog)).toBe(true)
  for (const visit of [page, dialog]) visit.end()
})
