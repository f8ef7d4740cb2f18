/*
 * Writes the shown columns and the rows at hand to a CSV or Excel file, and then tells the user
 * how many went into it. Both ways start from `exported`, which picks columns and rows without
 * asking the server for more. The CSV holds only the text of the cells, while the Excel file also
 * gets their values and kinds.
 */
import type { Cell } from 'write-excel-file/browser'
import { toast } from '../../../dialog/notice.ts'
import type { Row } from '../../../server/request.ts'
import type { PopupItem } from '../../../widgets/popup-menu.ts'
import { groupRows } from '../../columns/group-rows.ts'
import { headingOf, holds, textIn, valueIn } from '../cells/cells.ts'
import type { Grid } from '../grid.ts'
import { HeldRows } from '../rows/held-rows.ts'
import { texts } from '../texts.ts'
import { csv } from './csv.ts'
import { sheetCell } from './sheet-cell.ts'

const sheet = 'Korvim'
/**
 * Turns the width on screen into the letters that a sheet counts in: 140 pixels become 20.
 */
const pixelsPerLetter = 7
/**
 * The browser may read the link after the click has returned, so it is released a minute later
 * rather than at once.
 */
const linkLifetime = 60_000

export const exportItem = (grid: Grid): PopupItem => ({
  name: texts.export!,
  icon: 'fas fa-download',
  subMenu: [
    { name: texts.csvExport!, icon: 'fas fa-file-csv', action: () => exportText(grid) },
    { name: texts.excelExport!, icon: 'far fa-file-excel', action: () => exportSheet(grid) },
  ],
})

/** The shown columns and the loaded rows as a spreadsheet. */
export async function exportSheet(grid: Grid): Promise<void> {
  // Loaded on the first export, so that opening a list doesn't fetch the library.
  const { default: writeFile } = await import('write-excel-file/browser')
  const { columns, rows } = exported(grid)
  const headings = columns.map((column): Cell => ({ value: headingOf(column), fontWeight: 'bold' }))
  const lines = rows
    .map(grid.stored.of)
    .map((row) =>
      columns.map((column) => sheetCell(holds(column), valueIn(row, column), textIn(grid, row, column))),
    )
  const widths = columns.map((column) => ({ width: Math.round(column.getActualWidth() / pixelsPerLetter) }))
  await writeFile([headings, ...lines], { sheet, columns: widths, stickyRowsCount: 1 }).toFile('export.xlsx')
  // Counting needs the rows as they were before `stored.of`, because `groupRows` is looked up by
  // the row object itself.
  tellCount(grid, rows)
}

function exportText(grid: Grid): void {
  const { columns, rows } = exported(grid)
  const lines = rows.map(grid.stored.of).map((row) => columns.map((column) => textIn(grid, row, column)))
  const href = URL.createObjectURL(new Blob([csv([columns.map(headingOf), ...lines])], { type: 'text/csv' }))
  Object.assign(document.createElement('a'), { href, download: 'export.csv' }).click()
  setTimeout(() => URL.revokeObjectURL(href), linkLifetime)
  tellCount(grid, rows)
}

/** When rows move on the server between two requests, one may be loaded twice. */
const onceEach = (rows: Iterable<Row>) => [
  ...new Map(Array.from(rows, (row) => [String(row.id), row])).values(),
]

/**
 * Columns with a blank heading are left out. For a row loaded twice, `onceEach` keeps the place of
 * the first copy and the data of the last.
 */
const exported = ({ api, rows }: Grid) => ({
  columns: api.getAllDisplayedColumns().filter((column) => headingOf(column).trim()),
  rows: rows instanceof HeldRows ? rows.displayed() : onceEach(rows.loaded()),
})

function tellCount({ status }: Grid, rows: Row[]): void {
  const records = rows.filter((row) => !groupRows.has(row)).length
  if (status.countsGroups) {
    // Only outermost groups are counted, at depth 0; groups nested in them appear in neither
    // number.
    const groups = rows.filter((row) => groupRows.get(row)?.depth === 0).length
    toast('info', `Выгружено групп: ${groups} из ${status.found}, записей в раскрытых группах: ${records}`)
    return
  }
  const count = `Выгружено записей: ${records} из ${status.found}`
  // Fewer records than the server found means that some were not loaded, hence the warning with
  // its advice.
  if (records >= status.found) toast('success', count)
  else
    toast(
      'warning',
      'В файл попадают только загруженные строки. Чтобы выгрузить больше, увеличьте «Загружать строк».',
      count,
    )
}
