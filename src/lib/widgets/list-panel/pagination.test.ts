/*
 * Compares whole rows of links as text; page 5 of 10 reaches back to 2, so only its right side has
 * a gap.
 */
import { expect, test } from '@playwright/test'
import { generatePagination } from './pagination.ts'

test('page links reach three pages each way, and both ends', () => {
  const cases = [
    [1, 2, '1 2'],
    [5, 10, '1 2 3 4 5 6 7 8 ... 10'],
    [10, 20, '1 ... 7 8 9 10 11 12 13 ... 20'],
    [10, 10, '1 ... 7 8 9 10'],
  ] as const
  for (const [current, total, links] of cases)
    expect(generatePagination(current, total).join(' ')).toBe(links)
})
