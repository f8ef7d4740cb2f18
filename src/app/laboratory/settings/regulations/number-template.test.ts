/*
 * Checks example numbers on a fixed day, including placeholders that are unknown or in double
 * braces.
 */
import { expect, test } from '@playwright/test'
import { exampleNumber } from './number-template.ts'

test('a number template shows an example', () => {
  const cases: [template: string, example: string][] = [
    ['{ГГГГ}-{ММ}/{ПП}', '2026-03/99'],
    ['{ГГ}{ИНД}', '26EN9922'],
    ['{КС1}.{ПП}.{КС2}.{ПП}', 'КС1.99.КС2.99'],
    ['{ДД} {{ГГ}}', '{ДД} {26}'],
  ]
  // Months count from 0, so 2 is March and gives "03".
  for (const [template, example] of cases) expect(exampleNumber(template, new Date(2026, 2, 9))).toBe(example)
})
