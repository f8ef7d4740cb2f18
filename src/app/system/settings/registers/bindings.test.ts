/*
 * Runs boundTo and boundNames over the same values: objects keyed by id, arrays, comma-separated
 * text and empty input.
 */
import { expect, test } from '@playwright/test'
import { boundNames, boundTo } from './bindings.ts'

test('what a number is bound to is read from ids, not from names', () => {
  // An undefined bound means that some entry has no numeric id; an empty value gives {} instead,
  // because a check of every entry holds for none.
  const cases: [value: unknown, bound: object | undefined, names: string][] = [
    [{ 3: 'Офис', 5: { id: 5, title: 'Склад' } }, { 3: 'Офис', 5: 'Склад' }, 'Офис, Склад'],
    [[{ id: 3, name: 'Офис' }], { 3: 'Офис' }, 'Офис'],
    [['3', 5], { 3: '3', 5: '5' }, '3, 5'],
    ['3, 5', { 3: '3', 5: '5' }, '3, 5'],
    ['Офис, Склад', undefined, 'Офис, Склад'],
    [['Офис'], undefined, 'Офис'],
    ['', {}, ''],
    [null, {}, ''],
  ]
  for (const [value, bound, names] of cases)
    expect([boundTo(value), boundNames(value)], JSON.stringify(value)).toEqual([bound, names])
})
