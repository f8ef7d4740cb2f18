import type { Row } from '../../server/request.ts'

export interface GroupRow {
  /** The column that the group is made by. */
  column: string
  /** How many groups stand above it. */
  depth: number
}

/** Which of the loaded rows are headings of groups. */
export const groupRows = new WeakMap<Row, GroupRow>()
