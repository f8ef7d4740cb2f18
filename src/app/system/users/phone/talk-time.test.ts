/*
 * Checks rounding down, padding and lengths of an hour or more, such as 6001000 ms, which gives
 * 100:01.
 */
import { expect, test } from '@playwright/test'
import { talkTime } from './talk-time.ts'

test('the talk time has minutes and seconds only', () => {
  const cases = { 999: '00:00', 599000: '09:59', 600000: '10:00', 3600000: '60:00', 6001000: '100:01' }
  for (const [milliseconds, text] of Object.entries(cases)) expect(talkTime(Number(milliseconds))).toBe(text)
})
