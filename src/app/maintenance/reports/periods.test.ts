/*
 * Checks the default periods of the reports and the change of a plan's period, with "today" passed
 * in so that the results don't depend on the clock.
 */
import { expect, test } from '@playwright/test'
import { consolidatedMonth, defaultPeriod, periodAs } from './periods.ts'

/**
 * Noon local time. A date without a time is read as UTC and could fall on the day before.
 */
const day = (text: string) => new Date(`${text}T12:00`)

test('the periods that reports start with', () => {
  // The pairs 9 and 10, 20 and 21 stand on both sides of the limits; January checks the step into
  // the previous year.
  const cases = [
    ['2024-03-09', '2024-02-09', '2024-02'],
    ['2024-03-10', '2024-03-01', '2024-02'],
    ['2024-03-20', '2024-03-01', '2024-02'],
    ['2024-03-21', '2024-03-01', '2024-03'],
    ['2024-01-05', '2023-12-05', '2023-12'],
  ] as const
  for (const [today, start, month] of cases) {
    expect(defaultPeriod(day(today))).toEqual({ start, end: today })
    expect(consolidatedMonth(day(today)), today).toBe(month)
  }
})

test('a plan keeps its year when the type of its period changes', () => {
  const cases = [
    ['12', '2024-05', '2024'],
    ['12', '2024', '2024'],
    ['1', '2024', '2024-03'],
    ['1', '2024-05', '2024-05'],
    ['1', '1999', '1999'],
  ] as const
  for (const [type, period, after] of cases) expect(periodAs(type, period, day('2025-03-15'))).toBe(after)
})
