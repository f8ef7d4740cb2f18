import { expect, test } from '@playwright/test'
import { getTimeStr } from './duration.ts'

test('days read as years and months', () => {
  const cases = { 29: '', 30: '1 мес.', 400: '1 г. 1 мес.', 1824: '4 г. 12 мес.', 1826: '5 л. ', '-40': '' }
  for (const [days, text] of Object.entries(cases)) expect(getTimeStr(Number(days))).toBe(text)
})
