/*
 * Checks how stored JSON texts are read: empty input gives an empty list or plan, malformed input
 * gives undefined, and unknown members of a plan entry survive.
 */
import { expect, test } from '@playwright/test'
import { readList, readPlan } from './stored-texts.ts'

test('an empty text is an empty table, a broken one is none', () => {
  for (const text of ['', null, undefined, '[]', 'null']) {
    expect(readList(text)).toEqual([])
    expect(readPlan(text)).toEqual({})
  }
  // The last text has a valid plan key, but its entry is no object.
  for (const text of ['[{"name":', '5', '"text"', '[1]', '{"1":"text"}']) {
    expect(readList(text), text).toBeUndefined()
    expect(readPlan(text), text).toBeUndefined()
  }
})

test('a plan keeps what the client does not know', () => {
  expect(readPlan('{"5":{"plane":"Осмотр","days":"7","by":1}}')).toEqual({
    5: { plane: 'Осмотр', fact: '', days: 7, by: 1 },
  })
})
