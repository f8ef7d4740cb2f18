/*
 * Checks `pastedValue` against a table of editors and texts, without opening a page.
 */
import { expect, test } from '@playwright/test'
import type { Editor } from './column.ts'
import { pastedValue } from './typed-value.ts'

test('a pasted text passes the check of its column', () => {
  const choices = [
    { value: '1', text: 'Периодика' },
    { value: '3', text: 'Полное' },
  ]
  // Each case holds an editor, the pasted text and the expected value, where undefined means
  // refused. Choices match by text, not by value: 'Полное' gives '3', but '3' finds nothing.
  const cases: [Editor, string, string | number | undefined][] = [
    [{ type: 'plain' }, '', ''],
    [{ type: 'text' }, '', undefined],
    [{ type: 'text' }, 'А-17', 'А-17'],
    [{ type: 'number' }, '1 100,5', 1100.5],
    [{ type: 'number' }, 'Иванов', undefined],
    [{ type: 'date' }, '05.03.2027', '2027-03-05'],
    [{ type: 'month' }, '05.03.2027', undefined],
    [{ choices }, 'Полное', '3'],
    [{ choices }, '3', undefined],
    [{ path: 'samples/helper' }, '284', undefined],
  ]
  for (const [editor, text, value] of cases)
    expect(pastedValue(editor, text), JSON.stringify([editor, text])).toBe(value)
})
