/*
 * Lays small documents out and reads the pages back with `textOfPage`, which gives one line for
 * each piece of text. Wrapped words, repeated headings and lost rows can thus be looked for as
 * plain strings.
 */
import { expect, test } from '@playwright/test'
import { laidOut, oneAboveTheOther } from './layout.ts'
import { pagesOf, pdf, textOfPage } from './pdf.ts'

const columns = [{ heading: 'Требование', share: 3 }, { heading: 'Результат' }]

test('a table that passes a page goes on below its headings, and loses no row', () => {
  const rows = Array.from({ length: 90 }, (_, place) => [`Строка ${place + 1}`, 'Выполняется'])
  const pages = laidOut(['Протокол', { columns, rows }, 'Конец'])
  expect(pages).toHaveLength(2)
  const texts = pages.map(textOfPage)
  for (const text of texts) expect(text).toContain('Требование\nРезультат')
  // The line break after the name keeps `Строка 1` from being found within `Строка 10`.
  for (const [name] of rows) expect(texts.join('\n')).toContain(`${name}\n`)
})

test('a text wider than its column is broken, within a word only where it must be', () => {
  const long = 'Щ'.repeat(200)
  const [page] = laidOut([{ columns, rows: [[`Цепь ${long}`, 'да\nнет']] }])
  const lines = textOfPage(page!).split('\n')
  // Joined again, the pieces must give the whole word: breaking adds no hyphen and drops no
  // letter.
  expect(lines.filter((line) => line.includes('Щ')).join('')).toBe(long)
  expect(lines).toEqual(expect.arrayContaining(['Цепь', 'да', 'нет']))
})

test('a printed file tells its pages', () => {
  const blocks = ['№ 5 «Ёлка» — 0,4 Ом (≥ 10 м/с²)']
  // JSON drops a `font` that is undefined; `toEqual` overlooks that difference.
  expect(pagesOf(pdf(blocks))).toEqual(laidOut(blocks))
  expect(pagesOf(Buffer.from('%PDF-1.4'))).toEqual([])
})

test('two short documents share a sheet, a longer one keeps its own', () => {
  const document = (lines: number) =>
    laidOut(Array.from({ length: lines }, (_, place) => `Строка ${place + 1}`))
  const [shared, ...rest] = oneAboveTheOther([document(30), document(30)])
  expect(rest).toEqual([])
  expect(textOfPage(shared!).match(/Строка 30$/gm)).toHaveLength(2)
  // The 46 lines reach down to about 721 points and would need a scale near 0.53. That is below
  // the smallest allowed, 0.6, so nothing is shared.
  expect(oneAboveTheOther([document(30), document(46)])).toHaveLength(2)
  expect(oneAboveTheOther([document(30)])).toEqual(document(30))
})
