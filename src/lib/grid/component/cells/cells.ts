import type { Column } from 'ag-grid-community'
import type { Row } from '../../../server/request.ts'
import type { Editor, Column as OwnColumn } from '../../columns/column.ts'
import { plain } from '../../columns/editors.ts'
import { isBlankIn } from '../../columns/group-rows.ts'
import type { Grid } from '../grid.ts'

/** What the screen's definition says about a column. */
export const definitionOf = (column: Column | undefined): OwnColumn | undefined => column?.getColDef().context

export const fieldOf = (column: Column): string => column.getColDef().field ?? column.getColId()

export const headingOf = (column: Column): string => column.getColDef().headerName ?? ''

export const valueIn = (row: Row, column: Column): unknown =>
  isBlankIn(row, fieldOf(column)) ? undefined : row[fieldOf(column)]

/** The text in a cell, as users see it. */
export function textIn(grid: Grid, row: Row, column: Column): string {
  const colDef = column.getColDef()
  const value = valueIn(row, column)
  const definition = definitionOf(column)
  if (colDef.field && isBlankIn(row, colDef.field)) return ''
  if (definition?.text) return definition.text(row)
  if (typeof colDef.valueFormatter !== 'function') return String(value ?? '')
  const { api } = grid
  const context = api.getGridOption('context')
  return colDef.valueFormatter({ value, data: row, column, colDef, node: null, api, context })
}

const partsOfName = 3

/** The name of a record in messages: the first texts in its row, without the given column. */
export function recordName(grid: Grid, row: Row, besides: Column): string {
  const parts: string[] = []
  for (const column of grid.api.getAllDisplayedColumns()) {
    const isText = column !== besides && column.getColDef().field && !definitionOf(column)?.cell
    const text = isText && textIn(grid, row, column).trim()
    if (text) parts.push(text)
    if (parts.length === partsOfName) break
  }
  return parts.join(', ') || `запись № ${row.id}`
}

/** The number in a cell. An id or a code with a text isn't one. */
export function numberIn(grid: Grid, row: Row, column: Column): number | undefined {
  const value = valueIn(row, column)
  if (value === null || value === undefined || value === '' || !Number.isFinite(Number(value)))
    return undefined
  const isShown = holds(column) === 'number' || textIn(grid, row, column) === String(value)
  return isShown ? Number(value) : undefined
}

export const holds = (column: Column) =>
  definitionOf(column)?.holds ?? ([column.getColDef().type].flat().includes('date') ? 'date' : 'text')

export const isEditable = (column: Column) => Boolean(column.getColDef().editable)

/** How a column is edited, also one of a deployment's own. */
export function editorOf(column: Column): Editor | undefined {
  const { cellEditor, cellEditorParams } = column.getColDef()
  const own = definitionOf(column)?.edit
  if (own || !isEditable(column)) return own
  if (!cellEditor) return plain
  return cellEditor === 'setInpType' ? { type: cellEditorParams?.type ?? 'text' } : undefined
}
