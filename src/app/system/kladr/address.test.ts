/*
 * Checks the wording for positions inside, beyond and unrelated to the ring road; a distance of
 * '0' drops the bracketed kilometres.
 */
import { expect, test } from '@playwright/test'
import { beltway } from './address.ts'

test('the position against the ring road', () => {
  for (const [beltway_hint, beltway_distance, text] of [
    ['IN_MKAD', null, 'В пределах МКАД'],
    ['OUT_MKAD', '12', 'За МКАДом (12 км.)'],
    ['OUT_MKAD', '0', 'За МКАДом'],
    ['OUT_KAD', '5', ''],
  ])
    expect(beltway({ beltway_hint, beltway_distance })).toBe(text)
})
