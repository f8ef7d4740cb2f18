import type { Column } from 'ag-grid-community'
import type { Cell } from 'write-excel-file/browser'
import type { Row } from '../../../server/request.ts'
import { _sqlToDate } from '../../../text/dates.ts'
import { headingOf, holds, numberIn, textIn, valueIn } from '../cells/cells.ts'
import type { Grid } from '../grid.ts'

const sheet = 'Korvim'
const fileName = 'export.xlsx'
const pixelsPerLetter = 7

/** The spreadsheet counts in days of universal time: the date that people read must stay the same. */
function dateIn(value: unknown): Date | undefined {
  const date = _sqlToDate(String(value ?? ''))
  return date.getTime() > 0 ? new Date(date.getTime() - date.getTimezoneOffset() * 60_000) : undefined
}

function cellOf(grid: Grid, row: Row, column: Column): Cell {
  const value = valueIn(row, column)
  const date = holds(column) === 'date' ? dateIn(value) : undefined
  if (date) return { value: date, format: String(value).length > 10 ? 'dd.mm.yyyy hh:mm' : 'dd.mm.yyyy' }
  return numberIn(grid, row, column) ?? (textIn(grid, row, column) || null)
}

/** The shown columns and the loaded rows as a spreadsheet. */
export async function exportRows(grid: Grid): Promise<void> {
  const { default: writeFile } = await import('write-excel-file/browser')
  const columns = grid.api.getAllDisplayedColumns().filter((column) => headingOf(column).trim())
  const headings = columns.map((column): Cell => ({ value: headingOf(column), fontWeight: 'bold' }))
  const lines = [...grid.rows.loaded()].map((row) => columns.map((column) => cellOf(grid, row, column)))
  const widths = columns.map((column) => ({ width: Math.round(column.getActualWidth() / pixelsPerLetter) }))
  await writeFile([headings, ...lines], { sheet, columns: widths, stickyRowsCount: 1 }).toFile(fileName)
}
