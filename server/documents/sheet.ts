/*
 * Writes a spreadsheet as a zip of XML parts. The rows become one sheet, the workbook names it,
 * and a relation leads from the workbook to the sheet's file.
 */
import { escaped, head, officeParts, relations } from './xml.ts'
import { zip } from './zip.ts'

/**
 * Counts from 0 in letters that have no zero, hence the `- 1`: 25 gives Z, 26 gives AA, 701 gives
 * ZZ and 702 AAA.
 */
const columnName = (place: number): string =>
  (place < 26 ? '' : columnName(Math.floor(place / 26) - 1)) + String.fromCharCode(65 + (place % 26))

/** A spreadsheet with one sheet. Numbers stay numbers; everything else becomes text. */
export function sheet(rows: (string | number)[][], name = 'Лист1'): Buffer {
  // A text stands in its own cell, so the file needs no table of shared strings. `xml:space` keeps
  // spaces at its ends.
  const cell = (value: string | number, place: string) =>
    typeof value === 'number'
      ? `<c r="${place}"><v>${value}</v></c>`
      : `<c r="${place}" t="inlineStr"><is><t xml:space="preserve">${escaped(value)}</t></is></c>`
  const body = rows
    .map((values, row) => {
      // Both places count from 0, but rows in the file from 1: the first value gets A1.
      const cells = values.map((value, column) => cell(value, `${columnName(column)}${row + 1}`))
      return `<row r="${row + 1}">${cells.join('')}</row>`
    })
    .join('')
  const spreadsheet = 'xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main"'
  const related = 'xmlns:r="http://schemas.openxmlformats.org/officeDocument/2006/relationships"'
  return zip({
    ...officeParts('xl/workbook.xml', {
      'xl/workbook.xml': 'spreadsheetml.sheet.main',
      'xl/worksheets/sheet1.xml': 'spreadsheetml.worksheet',
    }),
    'xl/workbook.xml': `${head}<workbook ${spreadsheet} ${related}><sheets><sheet name="${escaped(name)}" sheetId="1" r:id="rId1"/></sheets></workbook>`,
    'xl/_rels/workbook.xml.rels': relations({ rId1: ['worksheet', 'worksheets/sheet1.xml'] }),
    'xl/worksheets/sheet1.xml': `${head}<worksheet ${spreadsheet}><sheetData>${body}</sheetData></worksheet>`,
  })
}
