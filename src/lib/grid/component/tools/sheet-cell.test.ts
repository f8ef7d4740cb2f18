import { expect, test } from '@playwright/test'
import type { Column } from '../../columns/column.ts'
import { sheetCell } from './sheet-cell.ts'

test('a spreadsheet gets numbers only where no digit is lost', () => {
  const cases: [Column['holds'], unknown, string | number | null][] = [
    ['text', '0274051582', '0274051582'],
    ['text', '7701234567', 7701234567],
    ['text', '770123456789', '770123456789'],
    ['text', '40702810900000012345', '40702810900000012345'],
    ['text', '007123', '007123'],
    ['text', '12.10', '12.10'],
    ['text', ' 5', ' 5'],
    ['text', 'Infinity', 'Infinity'],
    ['text', 12.1, 12.1],
    ['text', null, null],
    ['number', '1500.10', 1500.1],
    ['number', 100 / 3, 100 / 3],
    ['text', 100 / 3, 100 / 3],
    ['number', '12345678901234567890', '12345678901234567890'],
    ['number', ' ', ' '],
    ['date', 'скоро', 'скоро'],
  ]
  for (const [holds, value, written] of cases)
    expect(sheetCell(holds, value, String(value ?? '')), String(value)).toBe(written)
  expect(sheetCell('text', 284, 'ООО "Лифт"')).toBe('ООО "Лифт"')
})
