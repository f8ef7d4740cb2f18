import type { Column } from 'ag-grid-community'
import { toast } from '../../../dialog/notice.ts'
import type { Row } from '../../../server/request.ts'
import { readTable, writeTable } from '../../../text/pasted-table.ts'
import type { Grid } from '../grid.ts'
import { headingOf, isEditable, textIn, valueIn } from './cells.ts'
import { type CopiedCell, copiedCell, takenValue } from './copied.ts'
import { othersStay } from './group-edit.ts'

/** The cells that were copied last. A reference is pasted by its id, not by its name. */
let copied: { text: string; table: CopiedCell[][] } = { text: '', table: [] }

/** The selected cells as text. */
function take(grid: Grid, withHeadings: boolean): string {
  const rectangles = grid.ranges.rectangles().map(({ columns, rows }) => ({
    headings: withHeadings ? [columns.map(headingOf)] : [],
    table: rows.map((row) => columns.map((column) => copiedCell(grid, row, column))),
  }))
  const texts = ({ headings, table }: (typeof rectangles)[number]) => [
    ...headings,
    ...table.map((line) => line.map(({ text }) => text)),
  ]
  if (!grid.ranges.isLoaded) toast('warning', 'Скопированы только загруженные строки')
  copied = {
    text: writeTable(rectangles.flatMap(texts)),
    table: rectangles.flatMap(({ table }) => table),
  }
  return copied.text
}

export async function copy(grid: Grid, withHeadings: boolean): Promise<void> {
  try {
    await navigator.clipboard.writeText(take(grid, withHeadings))
  } catch {
    toast('error', 'Браузер не дал скопировать')
  }
}

/** A copied cell and its target. There may be fewer rows or columns than copied cells. */
interface Landing {
  row: Row | undefined
  column: Column | undefined
  cell: CopiedCell
}

/** Changes the cells, as one step of undo, and reports what could not be pasted. */
function put(grid: Grid, lines: Landing[][], isWhole = true): void {
  const { edits, steps, marks } = grid
  let refused = 0

  function change({ row, column, cell }: Landing): void {
    if (!row) return
    const value = column && takenValue(grid, row, column, cell)
    if (value === undefined) {
      if (cell.text.trim() !== (column ? textIn(grid, row, column).trim() : '')) refused++
      return
    }
    const field = column!.getColId()
    const isNews = String(value ?? '') !== String(valueIn(row, column!) ?? '')
    if (isNews || marks.has('err', row.id, field)) edits.change(row, field, value, 'copy')
  }

  steps.inOneStep(() => {
    for (const line of lines) for (const landing of line) change(landing)
  })
  const lost = lines.filter((line) => line.some(({ row }) => !row)).length
  const problems = [
    lost && `Не нашлось места для строк: ${lost}`,
    refused && `Не подошло значений: ${refused}`,
    !isWhole && othersStay,
  ].filter(Boolean)
  if (problems.length) toast('warning', problems.join('. '), 'Вставлено не всё')
}

/** Copies the first selected cell into the cells below it. */
export function copyDown(grid: Grid): void {
  const ranges = grid.ranges.rectangles()
  if (!ranges.some(({ columns, rows }) => rows.length > 1 && columns.some(isEditable)))
    toast('info', 'Выделите несколько строк в столбце, который можно изменять')
  const lines = ranges.flatMap(({ columns, rows }) => {
    const [first, ...below] = rows.filter((row) => !grid.groups.isGroup(row))
    if (!first) return []
    const cells = columns
      .filter(isEditable)
      .map((column) => ({ column, cell: copiedCell(grid, first, column) }))
    return below.map((row) => cells.map((cell) => ({ row, ...cell })))
  })
  put(grid, lines, grid.ranges.isLoaded)
}

/** The loaded records on screen from a place on, without group rows; undefined for those that are not loaded. */
function* recordsFrom({ api, rows, groups }: Grid, place: number): Generator<Row | undefined> {
  for (let index = place; index < api.getDisplayedRowCount(); index++) {
    const row = rows.at(index)
    if (!row || !groups.isGroup(row)) yield row
  }
}

const intoSelection = (grid: Grid, cell: CopiedCell): Landing[][] =>
  grid.ranges.rectangles().flatMap(({ rows, columns }) => {
    const records = rows.filter((row) => !grid.groups.isGroup(row))
    return records.map((row) => columns.map((column) => ({ row, column, cell })))
  })

/** An empty list has no cell to start from. Its lines are reported as not pasted. */
function fromCorner(grid: Grid, table: CopiedCell[][]): Landing[][] {
  const { row: first, columns } = grid.ranges.corner() ?? { row: 0, columns: [] }
  const records = recordsFrom(grid, first)
  return table.map((line) => {
    const row = records.next().value ?? undefined
    return line.map((cell, across) => ({ row, column: columns[across], cell }))
  })
}

/**
 * Pastes copied cells, or text from elsewhere, from the corner of the selection on. A single value goes into all
 * selected cells.
 */
function paste(grid: Grid, text: string): void {
  if (!text.trim()) return
  const isOwn = text.replaceAll('\r', '') === copied.text
  const table = isOwn ? copied.table : readTable(text).map((line) => line.map((one) => ({ text: one })))
  const [cell, ...others] = table.flat()
  if (cell && !others.length && grid.ranges.corner())
    put(grid, intoSelection(grid, cell), grid.ranges.isLoaded)
  else put(grid, fromCorner(grid, table))
}

export async function pasteFromClipboard(grid: Grid): Promise<void> {
  const text = await navigator.clipboard?.readText().catch(() => undefined)
  if (text === undefined) toast('error', 'Браузер не дал вставить. Нажмите Ctrl + V')
  else paste(grid, text)
}

const isTyping = ({ target }: Event) =>
  target instanceof Element && target.closest('input, textarea, select, [contenteditable=true]') !== null

export function followClipboard(grid: Grid): void {
  const { visit, host } = grid
  visit.on(host, 'copy', (event) => {
    if (isTyping(event)) return
    event.preventDefault()
    event.clipboardData?.setData('text/plain', take(grid, false))
  })
  visit.on(host, 'paste', (event) => {
    if (isTyping(event)) return
    event.preventDefault()
    paste(grid, event.clipboardData?.getData('text/plain') ?? '')
  })
}
