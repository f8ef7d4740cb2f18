/*
 * Checks the comparison of two versions and the test for what counts as a version, with plain
 * tables of cases.
 */
import { expect, test } from '@playwright/test'
import { differenceOf, isVersion } from './compare.ts'

test('versions are compared part by part, as numbers', () => {
  // Leading zeros don't matter, as 833 and 0833 are the same number; a version of two parts gives
  // undefined.
  const cases: [server: string, client: string, difference: string | undefined][] = [
    ['9.0.833', '9.0.0833', 'same'],
    ['9.0.0840', '9.0.0833', 'serverNewer'],
    ['9.0.0800', '9.0.0833', 'clientNewer'],
    ['9.1.0001', '9.0.0833', 'other'],
    ['8.0.0833', '9.0.0833', 'other'],
    ['9.0', '9.0.0833', undefined],
  ]
  for (const [server, client, difference] of cases)
    expect(differenceOf(server, client), server).toBe(difference)
})

test('only a version names a client folder', () => {
  // The path cases matter because an accepted text is put into an address.
  for (const text of ['//evil.example', '9.0.0833/../..', '9.0', '', undefined, 9])
    expect(isVersion(text), String(text)).toBe(false)
  expect(isVersion('9.0.0833')).toBe(true)
})
