import type { Column } from 'ag-grid-community'
import type { Row } from '../../../server/request.ts'
import type { Editor } from '../../columns/column.ts'
import { pastedValue } from '../../columns/typed-value.ts'
import type { Grid } from '../grid.ts'
import { editorOf, fieldOf, holds, isEditable, textIn, valueIn } from './cells.ts'

/** A copied cell: its text and, if it comes from one of our lists, its value. */
export interface CopiedCell {
  text: string
  behind?: { value: unknown; isNumber: boolean; field: string; list: () => string | undefined }
}

const fullName = ({ tab }: Grid, column: Column) => `${tab.tab.api.editURL || tab.name} ${fieldOf(column)}`

/** The source of a column's choices, as a text to compare. */
function listOf(editor: Editor | undefined, row: Row): () => string | undefined {
  if (!editor || 'type' in editor) return () => undefined
  if ('choices' in editor) return () => JSON.stringify(editor.choices.map(({ value, text }) => [value, text]))
  // The row's own id only says who asks.
  const { id: _, ...asked } = editor.params?.(row) ?? {}
  return () => JSON.stringify([editor.path, asked])
}

export const copiedCell = (grid: Grid, row: Row, column: Column): CopiedCell => ({
  text: textIn(grid, row, column),
  behind: {
    value: valueIn(row, column),
    isNumber: holds(column) === 'number',
    field: fullName(grid, column),
    list: listOf(editorOf(column), row),
  },
})

/** The value to store for a copied cell; undefined if the column can't take it. */
export function takenValue(grid: Grid, row: Row, column: Column, { text, behind }: CopiedCell): unknown {
  const editor = editorOf(column)
  if (!isEditable(column) || (editor && 'path' in editor && editor.refuses?.(row))) return undefined
  const list = listOf(editor, row)()
  // A choice only means the same in the same list; any other value, and an empty cell, in the same field.
  const isSame = list && text ? behind?.list() === list : behind?.field === fullName(grid, column)
  if (behind && isSame) return behind.value ?? null
  if (!editor) return undefined
  // The text of a number has its digits in groups, as the user's browser formats them.
  const isNumber = behind?.isNumber && 'type' in editor && editor.type === 'number'
  return pastedValue(editor, isNumber ? String(behind.value ?? '') : text.trim())
}
