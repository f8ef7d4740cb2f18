import type { Content } from '../../dialog/question.ts'
import type { Fields } from '../../server/fields.ts'
import type { Row } from '../../server/request.ts'

// The functions are written as methods, so that columns of any row fit a screen with its own kind of row.

/** What every kind of column may be told besides its field and heading. */
export interface ColumnOptions<R extends Row = Row> {
  width?: number
  /** Shares the room that the other columns leave. */
  grows?: boolean
  /** Stands in the list of columns, and is shown when the user chooses it. */
  hidden?: boolean
  /** Shown only while its group is opened. */
  whenOpen?: boolean
  sortable?: false
  /** The kind of filter; text unless said otherwise. */
  filter?: 'text' | 'number' | 'date' | 'none' | FilterChoice[] | (() => FilterChoice[])
  /** What a filter over choices calls all of them together. */
  filterAll?: string
  /** What people read: in the cell, in a copy and in the spreadsheet. */
  text?(row: R): string
  /** How the cell is drawn where it is more than its text. */
  cell?(row: R): Content | undefined
  /** The hint over the cell. */
  tip?(row: R): string | undefined
  /** The cell's background. */
  color?(row: R): string | undefined
  /** What the cell shows is a link to this page. */
  href?(row: R): string | undefined
  /** A click anywhere on the cell opens this page, by the rules for rows. */
  opens?(row: R): string | undefined
  edit?: Editor<R>
  /** The server knows a group of this column by its text (`<field>_txt`), not by its value. */
  groupsByText?: boolean
  className?: string
}

export interface Column<R extends Row = Row> extends ColumnOptions<R> {
  field: string
  heading: string
  /** What the column holds, for the spreadsheet and for sums. */
  holds?: 'text' | 'number' | 'date'
  role?: 'tick box' | 'position'
}

export interface ColumnGroup<R extends Row = Row> {
  heading: string
  columns: Column<R>[]
  /** Starts opened. */
  open?: boolean
}

export type Columns<R extends Row = Row> = (Column<R> | ColumnGroup<R>)[]

/** One entry of a column's filter. */
export interface FilterChoice {
  value: string
  text: string
  look?: Content
}

export type Editor<R extends Row = Row> = TypedEditor | ServerEditor<R> | ListEditor

export interface TypedEditor {
  type: 'text' | 'number' | 'date' | 'month' | 'plain'
  /** A field of the row that an empty cell starts from. */
  startsFrom?: string
  min?: number
  max?: number
  step?: number
}

export interface ServerEditor<R extends Row = Row> {
  /** The path that answers the select. */
  path: string
  /** What goes with each request; the column's field as `input` unless said otherwise. */
  params?(row: R): Fields
  /** A button in the list, such as one that adds a missing entry. */
  button?: { title: string; act(row: R): void }
  /** Why this row can't be edited yet; the user is told and the edit ends. */
  refuses?(row: R): string | undefined
}

export interface ListEditor {
  choices: FilterChoice[]
}

/** Columns under one heading; those marked `whenOpen` show when the user opens the group. */
export const group = <R extends Row>(heading: string, columns: Column<R>[]): ColumnGroup<R> => ({
  heading,
  columns,
})

export const isGroup = <R extends Row>(entry: Column<R> | ColumnGroup<R>): entry is ColumnGroup<R> =>
  'columns' in entry
