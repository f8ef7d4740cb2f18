import type { Row } from '../../../server/request.ts'
import type { RowChange } from '../../interface.ts'

/** The rows of a grid, from the server or held by the page. */
export interface GridRows {
  /** The grid stands, and its filters, columns and groups are those it begins with. */
  start: () => void
  /** The row on screen at a place, when it is loaded. */
  at: (index: number) => Row | undefined
  /** In the order of the list. */
  loaded: () => Iterable<Row>
  withId: (id: unknown) => Row[]
  /** What the grid component knows a row by. */
  keyOf: (row: Row) => string
  change: (change: RowChange) => void
  /** Waits for the row at a place. */
  load: (index: number) => Promise<unknown>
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
