/*
 * Checks which typed texts count as numbers: digit groups may be parted by ordinary or no-break
 * spaces, and a text with 20 digits is refused because it exceeds the limit of 15.
 */
import { expect, test } from '@playwright/test'
import { readNumber } from './numbers.ts'

test('reads typed numbers, and no other text', () => {
  const cases: Record<string, number | undefined> = {
    '900': 900,
    ' 1 100,5 ': 1100.5,
    '12\u00a0345\u202f678.90': 12345678.9,
    '-0,25': -0.25,
    '.5': 0.5,
    '007': 7,
    '40702810900000012345': undefined,
    '12 5': undefined,
    '1,100.5': undefined,
    '1e5': undefined,
    '0x1F': undefined,
    Infinity: undefined,
    '-': undefined,
    ',': undefined,
    '': undefined,
    Иванов: undefined,
  }
  // The second argument of expect names the failing text in the report.
  for (const [text, number] of Object.entries(cases)) expect(readNumber(text), text).toBe(number)
})
