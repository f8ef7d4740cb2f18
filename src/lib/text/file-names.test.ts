/*
 * Checks how a saved file's name is built from the wanted name and the server's, and how header
 * values are decoded.
 */
import { expect, test } from '@playwright/test'
import { fileNameOf, headerText, savedName, withoutPath } from './file-names.ts'

test('a file is saved under the wanted name with the extension of the server’s file', () => {
  const cases: [wanted: string, fromServer: string, saved: string][] = [
    ['Отчет', 'report.XLSX', 'Отчет.xlsx'],
    ['Ошибки.xlsx', 'errors.xlsx', 'Ошибки.xlsx'],
    ['Акт №1.2', 'act.pdf', 'Акт №1.2.pdf'],
    ['Письмо.doc', 'letter.docx', 'Письмо.doc.docx'],
    ['Отчет', '', 'Отчет'],
    ['', 'act.pdf', 'act.pdf'],
  ]
  for (const [wanted, fromServer, saved] of cases) expect(savedName(wanted, fromServer)).toBe(saved)
})

test('names and messages in headers', () => {
  expect(fileNameOf('%D0%90%D0%BA%D1%82.pdf')).toBe('Акт.pdf')
  // The lone percent sign makes decodeURIComponent throw, so the raw header is kept as the name.
  expect(fileNameOf('100%.pdf')).toBe('100%.pdf')
  // decodeURI leaves escapes of reserved characters as they are: %2C stays, while the plus becomes
  // a space.
  expect(headerText('%D0%9D%D0%B5%D1%82+%D1%84%D0%B0%D0%B9%D0%BB%D0%B0%2C+1')).toBe('Нет файла%2C 1')
  for (const missing of [null, '', 'null', '%D0']) expect(headerText(missing)).toBe('')
  expect(withoutPath('../../etc/act.pdf')).toBe('act.pdf')
  // Stripping the leading dots leaves nothing of this name, so the fallback steps in.
  expect(withoutPath('..')).toBe('file')
})
