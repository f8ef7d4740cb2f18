import type { Row } from '../../server/request.ts'

export interface GroupRow {
  /** The column by whose values the rows are grouped. */
  column: string
  /** The number of groups above it. */
  depth: number
}

/** The loaded rows that stand for groups. */
export const groupRows = new WeakMap<Row, GroupRow>()

/** A group row only has the fields that the server counts for its group. Its `id` is not a record's. */
export const isBlankIn = (row: Row, field: string): boolean =>
  groupRows.has(row) && (field === 'id' || !Object.hasOwn(row, field))
