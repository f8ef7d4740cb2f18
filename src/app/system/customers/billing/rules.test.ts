/*
 * Checks the billing rules for dates, sums and line heights against tables of worked cases.
 */
import { expect, test } from '@playwright/test'
import { lineHeight, lineSum, proposedPeriod, shownSum } from './rules.ts'

test('quick formation proposes the month that is being closed', () => {
  // `Date` counts months from 0, so the first two cases are 19 and 20 March 2024, on either side
  // of the closing day. The third crosses into the year before.
  const cases: [today: Date, from: string, to: string][] = [
    [new Date(2024, 2, 19), '2024-02-01', '2024-02-29'],
    [new Date(2024, 2, 20), '2024-03-01', '2024-03-20'],
    [new Date(2025, 0, 5), '2024-12-01', '2024-12-31'],
  ]
  for (const [today, from, to] of cases)
    expect(proposedPeriod(today)).toEqual({ month: from.slice(0, 7), from, to })
})

test('a line is multiplied out unrounded, and keeps a typed total without a quantity or a price', () => {
  // Each line has a typed total of 7, so an expected 7 means that nothing was multiplied.
  const cases: [count: number | string, price: number | string, sum: number][] = [
    [3, 0.1, 0.30000000000000004],
    ['2', '50.5', 101],
    [0, 100, 7],
    [2, '', 7],
  ]
  for (const [count, price, sum] of cases) expect(lineSum({ id: 1, count, price, sum: 7 })).toBe(sum)
  const shown = [3300.2999999999997, 2.5 * 1.13, '0.125', 0, '', null].map(shownSum)
  expect(shown).toEqual(['3300.3', '2.83', '0.13', '0', '', ''])
})

test('a long name makes its line higher', () => {
  // Ten letters give 18, raised to the least height of 32; 75 already start a second row, 2 × 18 =
  // 36; 150 start a third, 54.
  expect([10, 75, 150].map((length) => lineHeight({ id: 1, item: 'я'.repeat(length) }))).toEqual([32, 36, 54])
})
