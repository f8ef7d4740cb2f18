/*
 * Checks how single cells are written: which text gets an apostrophe before a formula, and which
 * signed numbers and phone numbers stay as they are.
 */
import { expect, test } from '@playwright/test'
import { csv } from './csv.ts'

test('cells are quoted, and formulas are written as text', () => {
  const cases = [
    ['ООО "Лифт", Химки', '"ООО ""Лифт"", Химки"'],
    ['=HYPERLINK(A1)', `"'=HYPERLINK(A1)"`],
    ['-2+cmd|x', `"'-2+cmd|x"`],
    ['a;=1+1', `"a;'=1+1"`],
    ['a; "=1+1', `"a; ""'=1+1"`],
    ['кв. 5\n@SUM(A1)', `"кв. 5\n'@SUM(A1)"`],
    ['a=1; b-2; -3', '"a=1; b-2; -3"'],
    ['+7-495-123-45-67', `"'+7-495-123-45-67"`],
    ['-40 +40', `"'-40 +40"`],
    ['-12,5', '"-12,5"'],
    ['+7 (495) 123-45-67', '"+7 (495) 123-45-67"'],
  ] as const
  // `slice(1)` drops the byte order mark that `csv` puts first.
  for (const [text, written] of cases) expect(csv([[text]]).slice(1)).toBe(written)
})
