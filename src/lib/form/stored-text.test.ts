/*
 * Checks `textFor` against a table of field types and stored texts, then against decimal fields,
 * which need an `inputMode` as well.
 */
import { expect, test } from '@playwright/test'
import { textFor } from './stored-text.ts'

test('a stored text fits the field that shows it', () => {
  // A bare time keeps its seconds, while one taken from a date and time is cut to five characters.
  // Moments are cut to 19, which drops `.000Z`.
  const cases: [type: string, stored: string, shown: string][] = [
    ['text', 'ул. Лесная\r\n дом 5\n', 'ул. Лесная дом 5'],
    ['text', 'соответствует  ГОСТ ', 'соответствует  ГОСТ '],
    ['textarea', 'раз\nдва', 'раз\nдва'],
    ['time', '9:05', '09:05'],
    ['time', '10:15:37', '10:15:37'],
    ['time', '2024-03-05 10:15:00', '10:15'],
    ['time', '2024-03-05T10:15', '10:15'],
    ['date', '05.03.2024', '2024-03-05'],
    ['date', '5.3.2024', '2024-03-05'],
    ['datetime-local', '2024-03-05 10:15:00', '2024-03-05T10:15:00'],
    ['datetime-local', '2024-03-05T10:15:00.000Z', '2024-03-05T10:15:00'],
    ['datetime-local', '5.3.2024 9:05', '2024-03-05T09:05'],
    ['datetime-local', '2024-03-05', '2024-03-05T00:00'],
  ]
  // The stored text doubles as the message, so a failure names its case.
  for (const [type, stored, shown] of cases) expect(textFor({ type }, stored), stored).toBe(shown)
  expect(textFor({ type: 'text', inputMode: 'decimal' }, '12 500,5')).toBe('12500.5')
  expect(textFor({ type: 'text', inputMode: 'decimal' }, 'около 5')).toBe('около 5')
})
