import type { Row } from '../../../server/request.ts'
import type { RowChange } from '../../interface.ts'

/** The rows of a grid, either from the server or held by the page. */
export interface GridRows {
  /** Runs when the grid has its first filters, columns and groups. */
  start: () => void
  /** The row at a place, if it is loaded. */
  at: (index: number) => Row | undefined
  /** The place of a row; undefined if it is filtered out, gone or not loaded. */
  placeOf: (row: Row) => number | undefined
  /** In the order of the list. */
  loaded: () => Iterable<Row>
  /** The loaded rows that pass the filters. */
  found: () => Iterable<Row>
  withId: (id: unknown) => Row[]
  /** ag-grid's key for a row. */
  keyOf: (row: Row) => string
  change: (change: RowChange) => void
  /** Edits of rows that the page holds are unsaved work of their form. */
  tellChanged?: () => void
  /** Resolves when the row at a place is loaded. */
  load: (place: number) => Promise<unknown>
  isOpen: (group: Row) => boolean
  open: (groups: Row[]) => unknown
  close: (groups: Row[]) => void
  /** The rows of a group, if all of them are known. */
  below?: (group: Row) => Row[]
  /** Loads the rows again from their source. */
  fetch: () => unknown
  /** Filters or groups have changed: arranges the rows again, from the top or at the present place. */
  reload: (fromTop: boolean) => void
}
