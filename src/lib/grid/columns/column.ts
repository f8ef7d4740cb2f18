import type { Content } from '../../dialog/question.ts'
import type { Fields } from '../../server/fields.ts'
import type { Row } from '../../server/request.ts'

// The functions are written as methods, so that a screen with its own type of row can use any column.

/** The options of every kind of column, besides field and heading. */
export interface ColumnOptions<R extends Row = Row> {
  width?: number
  /** Shares the space that the other columns leave. */
  grows?: boolean
  /** Hidden until the user chooses it in the list of columns. */
  hidden?: boolean
  /** Only shown while its column group is open. */
  whenOpen?: boolean
  sortable?: false
  /** The kind of filter; text by default. */
  filter?: 'text' | 'number' | 'date' | 'none' | FilterChoice[] | (() => FilterChoice[])
  /** The name of the entry for all choices in a filter. */
  filterAll?: string
  /** The text in the cell, in copies and in the spreadsheet. */
  text?(row: R): string
  /** Renders the cell, if it needs more than its text. */
  cell?(row: R): Content | undefined
  /** The hint over the cell. */
  tip?(row: R): string | undefined
  /** The cell's background. */
  color?(row: R): string | undefined
  /** The cell's content becomes a link to this page. */
  href?(row: R): string | undefined
  /** A click anywhere in the cell opens this page. */
  opens?(row: R): string | undefined
  edit?: Editor<R>
  /** Groups of this column are requested by their text (`<field>_txt`), not by their value. */
  groupsByText?: boolean
  /** Wraps the text and makes the row higher; for short lists that the page holds itself. */
  wrapped?: boolean
  className?: string
}

export interface Column<R extends Row = Row> extends ColumnOptions<R> {
  field: string
  heading: string
  /** The type of its values, for the spreadsheet and for sums. */
  holds?: 'text' | 'number' | 'date'
  role?: 'tick box' | 'position'
}

export interface ColumnGroup<R extends Row = Row> {
  heading: string
  columns: Column<R>[]
  /** The group is open at first. */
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
  /** The field whose value an empty cell starts with. */
  startsFrom?: string
  min?: number
  max?: number
  step?: number
}

export interface ServerEditor<R extends Row = Row> {
  /** The path of the select's entries. */
  path: string
  /** Sent with each request; by default the column's field as `input`. */
  params?(row: R): Fields
  /** A button in the list, such as one that adds a missing entry. */
  button?: { title: string; act(row: R): void }
  /** Returns why this row can't be edited yet. The user is told, and the edit ends. */
  refuses?(row: R): string | undefined
}

export interface ListEditor {
  choices: FilterChoice[]
}

/** Columns under a common heading. Those marked `whenOpen` are shown when the user opens the group. */
export const group = <R extends Row>(heading: string, columns: Column<R>[]): ColumnGroup<R> => ({
  heading,
  columns,
})

export const isGroup = <R extends Row>(entry: Column<R> | ColumnGroup<R>): entry is ColumnGroup<R> =>
  'columns' in entry
