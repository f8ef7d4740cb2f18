/*
 * Pins down how `workTypesText` treats numbers, digit strings, a comma and empty input. The
 * trailing spaces in the expected texts are intended.
 */
import { expect, test } from '@playwright/test'
import { workTypesText } from './codes.ts'

test('work types are named digit by digit, and none means all', () => {
  const cases: [srv: unknown, text: string][] = [
    ['0', 'Периодика '],
    [0, 'Периодика '],
    ['02', 'Периодика Обследование '],
    ['3,1', 'Полное ,Частичка '],
    ['', 'Все'],
    [null, 'Все'],
  ]
  for (const [srv, text] of cases) expect(workTypesText(srv)).toBe(text)
})
