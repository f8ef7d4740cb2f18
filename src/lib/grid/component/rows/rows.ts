import type { Row } from '../../../server/request.ts'
import type { RowChange } from '../../interface.ts'

/** The rows of a grid, from the server or held by the page. */
export interface GridRows {
  /** The grid stands, and its filters, columns and groups are those it begins with. */
  start: () => void
  /** The row at a place of the list, when it is loaded. */
  at: (index: number) => Row | undefined
  /** Where a row stands now; undefined when it is filtered out, gone or not loaded. */
  placeOf: (row: Row) => number | undefined
  /** In the order of the list. */
  loaded: () => Iterable<Row>
  /** The loaded rows that pass the filters. */
  found: () => Iterable<Row>
  withId: (id: unknown) => Row[]
  /** What ag-grid knows a row by. */
  keyOf: (row: Row) => string
  change: (change: RowChange) => void
  /** Rows that the page holds are unsaved work of their form. */
  tellChanged?: () => void
  /** Waits for the row at a place. */
  load: (place: number) => Promise<unknown>
  isOpen: (group: Row) => boolean
  open: (groups: Row[]) => unknown
  close: (groups: Row[]) => void
  /** The rows of a group, where all of them are known. */
  below?: (group: Row) => Row[]
  /** Loads the rows again from where they come from. */
  fetch: () => unknown
  /** The filters or groups have changed: the rows are arranged again, from the top or where the user is. */
  reload: (fromTop: boolean) => void
}
