import type { Row } from '../server/request.ts'

/** What is known of a list that is called by its name. */
export interface OpenGrid {
  /** Replaces the rows with the same ids and puts the others on top. */
  takeRows: (rows: Row[]) => void
  reload: () => void
}

/** The lists on the page by name; each adds itself while it is open. */
export const openGrids = new Map<string, OpenGrid>()
