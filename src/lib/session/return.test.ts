/*
 * Checks that the page wanted before a sign-in is recovered from an address's hash, even through
 * nested account screens, and that "/" is the answer when none is named.
 */
import { expect, test } from '@playwright/test'
import { returnPath } from './return.ts'

test('a sign-in leads back to the wanted page', () => {
  // `from=` takes everything up to the end, so `&page=2` stays part of the wanted path.
  const cases: [hash: string, path: string][] = [
    ['#/auth/login?from=/laboratory/list', '/laboratory/list'],
    ['#/auth/lock?from=#/laboratory/list', '/laboratory/list'],
    ['#/auth/lock?from=%23%2Flaboratory%2Flist', '/laboratory/list'],
    ['#/auth/lock?from=#/auth/lock?from=#/laboratory/list', '/laboratory/list'],
    ['#/auth/login?from=/registers/list?year=2026&page=2', '/registers/list?year=2026&page=2'],
    ['#/auth/login?from=', '/'],
    ['#/auth/lock', '/'],
    ['#/laboratory/list', '/laboratory/list'],
    ['', '/'],
  ]
  for (const [hash, path] of cases) expect(returnPath(hash), hash).toBe(path)
})
