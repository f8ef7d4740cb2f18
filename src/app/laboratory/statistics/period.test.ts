/*
 * Checks how a default month is picked, and that a period survives the way into the dialog's
 * inputs and back.
 */
import { expect, test } from '@playwright/test'
import { inputsOf, periodOf, periodText, recentMonth } from './period.ts'

test('the previous month holds until the given day', () => {
  // `Date` counts months from 0, the cases from 1. The third case crosses into the year before.
  const on = (month: number, day: number, until: number) => recentMonth(new Date(2024, month - 1, day), until)
  expect([on(3, 4, 4), on(3, 5, 4), on(1, 14, 14), on(3, 31, 14)]).toEqual([
    '2024-02',
    '2024-03',
    '2023-12',
    '2024-03',
  ])
})

test('a period fills the inputs of its dialog and comes back from them', () => {
  const cases = [
    ['2023', '2023 г.', 'year 2023 2023-01 2023-01-01 2023-01-31'],
    ['2024-02', 'Февраль 2024', 'month 2024 2024-02 2024-02-01 2024-02-29'],
    ['2024-02-10 - 2024-03-05', 'с 10.02.2024 по 05.03.2024', 'period 2024 2024-02 2024-02-10 2024-03-05'],
  ] as const
  for (const [period, text, inputs] of cases) {
    expect([periodText(period), Object.values(inputsOf(period)).join(' ')]).toEqual([text, inputs])
    expect(periodOf(inputsOf(period))).toBe(period)
  }
  // Without its end a period gives an empty text, which `askPeriod` refuses.
  expect(periodOf({ ...inputsOf('2024-02-10 - 2024-03-05'), end: '' })).toBe('')
})
