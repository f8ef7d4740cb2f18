/*
 * Checks that remembered filters and column states are accepted in their proper shape, and that
 * anything else gives undefined instead of an error.
 */
import { expect, test } from '@playwright/test'
import { readableColumns, readableFilters } from './readable.ts'

test('a kept state counts only when it has the shape of one', () => {
  const filters = { tp: { filterType: 'set', values: ['4'] }, city: { filterType: 'text', filter: 'Химки' } }
  // `toBe` demands the same object, not a copy.
  expect(readableFilters(filters)).toBe(filters)
  for (const kept of [undefined, 5, 'text', [1], { tp: null }, { tp: { filterType: 'set', values: '4' } }])
    expect(readableFilters(kept)).toBeUndefined()

  const columns = [{ colId: 'city', hide: true }]
  expect(readableColumns(columns)).toBe(columns)
  for (const kept of [undefined, {}, 'text', [null], [{ colId: 5 }]])
    expect(readableColumns(kept)).toBeUndefined()
})
