/*
 * Checks the offer rules on plain values, without a page or server.
 */
import { expect, test } from '@playwright/test'
import { contractQuery, postText, sumText, validUntil } from './rules.ts'

test('the sum is written the Russian way', () => {
  // 3 × 0.33333 is 0.99999, which rounds to 1 at the default three decimals.
  for (const [quantity, price, sum] of [
    ['3', '1500.5', '4\u00a0501,5'],
    ['', '1500', '0'],
    ['3', '0.33333', '1'],
    ['три', '1500', '-'],
  ] as const)
    expect(sumText(quantity, price)).toBe(sum)
})

test('a new proposal holds for a month', () => {
  // 31 January plus a month is 31 February, which runs on to 3 March, or 2 March in a leap year.
  for (const [today, until] of [
    ['2025-05-15', '2025-06-15'],
    ['2025-01-31', '2025-03-03'],
    ['2024-01-31', '2024-03-02'],
    ['2025-12-31', '2026-01-31'],
  ])
    expect(validUntil(new Date(`${today}T00:30`))).toBe(until)
})

test('a post keeps only its first capital', () => {
  expect(['ГЕНЕРАЛЬНЫЙ ДИРЕКТОР', 'директор', ''].map(postText)).toEqual([
    'Генеральный директор',
    'Директор',
    '',
  ])
})

test('the link to a new contract carries the given terms in their order, and nothing else', () => {
  expect(contractQuery({ price: 5000, tp: 1, quan: null })).toBe('action=addAgree&tp=1&price=5000')
  // Escaping keeps `&action=x` inside the value of `kp`.
  expect(contractQuery({ kp: '7&action=x', quan: 2 })).toBe('action=addAgree&quan=2&kp=7%26action%3Dx')
})
