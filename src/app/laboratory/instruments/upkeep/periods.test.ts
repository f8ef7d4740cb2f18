/*
 * Pins the date and key arithmetic of the plan: due dates leave the weekend, a period of 0 or an
 * empty date gives no result, and a new key follows the largest.
 */
import { expect, test } from '@playwright/test'
import { nextDate, nextKey } from './periods.ts'

test('the next maintenance falls on a working day', () => {
  // From a Thursday, 2 and 3 days land on Saturday and Sunday, and both must give Monday the 9th.
  const thursday = '2026-03-05'
  const cases: [done: string, days: number, next: string | undefined][] = [
    [thursday, 1, '2026-03-06'],
    [thursday, 2, '2026-03-09'],
    [thursday, 3, '2026-03-09'],
    [thursday, 7, '2026-03-12'],
    [thursday, 365, '2027-03-05'],
    [thursday, 0, undefined],
    ['', 7, undefined],
  ]
  for (const [done, days, next] of cases) expect(nextDate(done, days), `${done} + ${days}`).toBe(next)
})

test('a new entry of the plan takes the key after the largest', () => {
  const entry = { plane: '', fact: '', days: 1 }
  expect(nextKey({})).toBe(1)
  // The key 10 shows that keys are compared as numbers: as text, '2' would be the largest.
  expect(nextKey({ 1: entry, 2: entry, 10: entry })).toBe(11)
})
