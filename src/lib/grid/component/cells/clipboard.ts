import type { Column } from 'ag-grid-community'
import { toast } from '../../../dialog/notice.ts'
import type { Row } from '../../../server/request.ts'
import type { Grid } from '../grid.ts'
import { editorType, headingOf, isEditable, textIn, valueIn } from './cells.ts'

/** The cells that were copied last: a reference is pasted by its id, not by its name. */
let copied: { text: string; values: unknown[][] } = { text: '', values: [] }

const oneLine = (text: string) => (/[\t\n"]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text)

/** The selected cells as text: tabs between cells, lines between rows. */
function take(grid: Grid, withHeadings: boolean): string {
  const rectangles = grid.ranges.rectangles()
  const line = (texts: string[]) => texts.map(oneLine).join('\t')
  const table = (columns: Column[], rows: Row[]) => [
    ...(withHeadings ? [line(columns.map(headingOf))] : []),
    ...rows.map((row) => line(columns.map((column) => textIn(grid, row, column)))),
  ]
  const text = rectangles.flatMap(({ columns, rows }) => table(columns, rows)).join('\n')
  const values = rectangles.flatMap(({ columns, rows }) =>
    rows.map((row) => columns.map((column) => valueIn(row, column))),
  )
  copied = { text, values }
  return text
}

export async function copy(grid: Grid, withHeadings: boolean): Promise<void> {
  try {
    await navigator.clipboard.writeText(take(grid, withHeadings))
  } catch {
    toast('error', 'Браузер не дал скопировать')
  }
}

/** The first cell of the selection goes into the cells below it. */
export function copyDown(grid: Grid): void {
  const ranges = grid.ranges.rectangles()
  if (!ranges.some(({ columns, rows }) => rows.length > 1 && columns.some(isEditable)))
    toast('info', 'Выделите несколько строк в столбце, который можно изменять')
  for (const { columns, rows } of ranges)
    for (const column of columns.filter(isEditable)) {
      const [first, ...below] = rows.filter((row) => !grid.groups.isGroup(row))
      if (first)
        for (const row of below) grid.edits.change(row, column.getColId(), valueIn(first, column), 'copy')
    }
}

const lines = (text: string) =>
  text
    .replace(/\r?\n$/, '')
    .split(/\r?\n/)
    .map((line) => line.split('\t'))

/** What a column's editor would make of a typed text; undefined where it can't be typed. */
function typedValue(type: unknown, text: string): string | number | undefined {
  const typed = text.trim()
  if (type === 'plain') return text
  if (!typed) return undefined
  if (type === 'text') return typed
  if (type === 'number') {
    const number = Number(typed.replace(/[\s\u00a0]/g, '').replace(',', '.'))
    return Number.isNaN(number) ? undefined : number
  }
  const [, day, month, year] = /^(\d{2})\.(\d{2})\.(\d{4})$/.exec(typed) ?? []
  if (type === 'date') return year ? `${year}-${month}-${day}` : /^\d{4}-\d{2}-\d{2}$/.exec(typed)?.[0]
  return undefined
}

/** Puts copied cells, or a text from elsewhere, into the cells from the selection's corner on; a single one into all selected. */
function paste(grid: Grid, text: string): void {
  const isOwn = copied.text !== '' && text.replaceAll('\r', '') === copied.text
  const table = isOwn ? copied.values : lines(text)

  function put(given: unknown, row: Row, column: Column | undefined): void {
    if (!column || !isEditable(column) || grid.groups.isGroup(row)) return
    const value = isOwn ? given : typedValue(editorType(column), String(given))
    if (value !== undefined && value !== valueIn(row, column))
      grid.edits.change(row, column.getColId(), value, 'copy')
  }

  if (table.length === 1 && table[0]?.length === 1) {
    for (const { rows, columns } of grid.ranges.rectangles())
      for (const row of rows) for (const column of columns) put(table[0][0], row, column)
    return
  }
  const corner = grid.ranges.corner()
  if (!corner) return
  for (const [down, line] of table.entries()) {
    const row = grid.rows.at(corner.row + down)
    if (!row) return
    for (const [across, given] of line.entries()) put(given, row, corner.columns[across])
  }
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
