import type { Row } from '../server/request.ts'

/** What a saved form asks of a list on the page. */
export interface OpenGrid {
  /** Replaces the rows with the same ids and puts the others on top. */
  takeRows: (rows: Row[]) => void
  /** Fetches one row anew from a list path. */
  fetchRow: (path: string, id: number | string) => void
  reload: () => void
}

/** The lists on the page by their names; each puts itself here while it is open. */
export const openGrids = new Map<string, OpenGrid>()
