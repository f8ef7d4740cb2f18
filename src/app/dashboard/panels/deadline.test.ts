/*
 * Checks urgencyOf around its limits, in hours from a fixed noon that is passed in, so the clock
 * plays no part: 24 hours is still danger, 25 a warning.
 */
import { expect, test } from '@playwright/test'
import { urgencyOf } from './deadline.ts'

test('a deadline is coloured by the time that is left', () => {
  const now = new Date(2025, 2, 5, 12)
  const cases: [hours: number, colour?: string][] = [
    [-100, 'fw-bold text-danger'],
    [24, 'fw-bold text-danger'],
    [25, 'fw-bold text-warning'],
    [72, undefined],
    [30 * 24, undefined],
    [31 * 24, 'text-success'],
  ]
  for (const [hours, colour] of cases)
    expect(urgencyOf(new Date(now.getTime() + hours * 3_600_000), now)?.color, `${hours} h`).toBe(colour)
})
