/*
 * Checks the reading and writing of copied spreadsheet cells, each way alone and then as a round
 * trip. The expected tables are written as one string, with each line in brackets and its cells
 * parted by bars.
 */
import { expect, test } from '@playwright/test'
import { readTable, writeTable } from './pasted-table.ts'

test('reads the cells that a spreadsheet has copied', () => {
  const cases: Record<string, string> = {
    '900\r\n1 100,5\r\n': '[900] [1 100,5]',
    'a\t\r\n\tb\r\n': '[a|] [|b]',
    '"Мира, 7\nподъезд 2"\t5\r\nЛесная, 1\t6\r\n': '[Мира, 7\nподъезд 2|5] [Лесная, 1|6]',
    '"ООО ""Лифт""\nХимки"\r\n': '[ООО "Лифт"\nХимки]',
    '"слева\tсправа"\t2': '[слева\tсправа|2]',
    '"Ромашка" ООО\r\n"Лютик"\r\nООО "Клевер"\r\n': '["Ромашка" ООО] ["Лютик"] [ООО "Клевер"]',
    '5"\t"не закрыто\r\n7': '[5"|"не закрыто] [7]',
    'a\n\n': '[a] []',
  }
  for (const [text, table] of Object.entries(cases))
    expect(
      readTable(text)
        .map((line) => `[${line.join('|')}]`)
        .join(' '),
    ).toBe(table)
})

test('copied cells come back as they were', () => {
  const table = [
    ['ООО "Лифт"', 'Мира, 7\n"новый" дом', ''],
    ['"Ромашка" ООО', 'a\tb', '5'],
  ]
  // Quotes are doubled just in the cell with a line break; the first cell has neither tab nor
  // break and stays bare.
  expect(writeTable(table)).toContain('ООО "Лифт"\t"Мира, 7\n""новый"" дом"')
  // The second table ends in an empty line, which survives because writeTable adds a second line
  // break for readTable to strip.
  for (const copied of [table, [['a'], ['']]]) expect(readTable(writeTable(copied))).toEqual(copied)
})
