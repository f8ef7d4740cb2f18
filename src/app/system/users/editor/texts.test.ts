/*
 * Each case pairs typed text with the expected result, for logins made from names and for grouped
 * insurance numbers.
 */
import { expect, test } from '@playwright/test'
import { maskedSnils, translit } from './texts.ts'

test('a name becomes a login', () => {
  const cases = {
    ПЩукин: 'pshchukin',
    'Мария Ильина-Юрьева': 'mariiailinaiureva',
    'Anna-Maria 2': 'annamaria2',
    'жйхцчшъыьэё ї': 'zhikhtschshieyee',
    '': '',
  }
  for (const [name, login] of Object.entries(cases)) expect(translit(name)).toBe(login)
})

test('an insurance number is grouped while it is typed', () => {
  // The hyphen appears with the fourth digit, so a trailing one is dropped.
  const cases = { '1234': '123-4', '123-': '123', '1234567890123': '123-456-789 01', abc: '' }
  for (const [typed, shown] of Object.entries(cases)) expect(maskedSnils(typed)).toBe(shown)
})
