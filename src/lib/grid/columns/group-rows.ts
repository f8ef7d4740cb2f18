import type { Row } from '../../server/request.ts'

export interface GroupRow {
  /** The column that the group is made by. */
  column: string
  /** How many groups stand above it. */
  depth: number
}

/** Which of the loaded rows are headings of groups. */
export const groupRows = new WeakMap<Row, GroupRow>()

/** A group row holds only what the server counts for its group; its `id` is an inner key. */
export const isBlankIn = (row: Row, field: string): boolean =>
  groupRows.has(row) && (field === 'id' || !Object.hasOwn(row, field))
