import type { Row } from '../server/request.ts'

/** What code that knows a list only by its name asks of it. */
export interface OpenGrid {
  /** Replaces the rows with the same ids and puts the others on top. */
  takeRows: (rows: Row[]) => void
  reload: () => void
}

/** The lists on the page by their names; each puts itself here while it is open. */
export const openGrids = new Map<string, OpenGrid>()
