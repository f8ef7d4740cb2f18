/*
 * Checks dateAt without on flags, where the month follows from how many 1s have passed, across a
 * new year.
 */
import { expect, test } from '@playwright/test'
import { dateAt } from './month.ts'

test('the days before and after a month have the dates of its neighbours', () => {
  const days = [30, 31, 1, 31, 1].map((d) => ({ d }))
  expect(days.map((_, place) => dateAt('2025-01', days, place))).toEqual([
    '2024-12-30',
    '2024-12-31',
    '2025-01-01',
    '2025-01-31',
    '2025-02-01',
  ])
})
