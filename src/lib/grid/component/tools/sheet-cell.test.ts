/*
 * Runs column kinds and values through sheetCell and compares each result strictly, so 12 and '12'
 * count as different.
 */
import { expect, test } from '@playwright/test'
import type { Column } from '../../columns/column.ts'
import { sheetCell } from './sheet-cell.ts'

test('a spreadsheet gets numbers as numbers where no digit is lost, and other texts as they are', () => {
  const cases: [Column['holds'], unknown, string | number | null][] = [
    ['text', '7701234567', '7701234567'],
    ['text', 12, 12],
    ['text', null, null],
    ['number', '1500.10', 1500.1],
    ['number', 100 / 3, 100 / 3],
    ['number', '12345678901234567890', '12345678901234567890'],
    ['number', ' ', ' '],
    ['date', 'скоро', 'скоро'],
  ]
  // The shown text is the value as a string; null gives an empty text, which must come back as
  // null.
  for (const [holds, value, written] of cases)
    expect(sheetCell(holds, value, String(value ?? '')), String(value)).toBe(written)
})
