import type { Row } from '../../../server/request.ts'
import type { RowStore } from './store.ts'

/** A row that has moved further counts as missing. */
const mostMoved = 500

const groupOf = (keys: string[]) => keys.join('\n')

/**
 * Those of some rows that a list had loaded and that have not come back with it. Rows of a group that is not open
 * any more can't be missed.
 */
export async function missingFrom(
  before: RowStore,
  now: RowStore,
  isWanted: (row: Row) => boolean,
): Promise<Row[]> {
  const wanted = [...before.entries()].filter(({ row }) => isWanted(row))
  function missing() {
    const here = [...now.entries()]
    const ids = new Set(here.map(({ row }) => String(row.id)))
    const groups = new Set(['', ...here.map(({ groupKeys }) => groupOf(groupKeys))])
    return wanted.filter(({ row, groupKeys }) => !ids.has(String(row.id)) && groups.has(groupOf(groupKeys)))
  }
  // Rows that came or went above have moved it by as many places, maybe into a block that is not loaded yet.
  const shift = Math.min(mostMoved, Math.abs((now.height ?? 0) - (before.height ?? 0)) + 1)
  for (const { index } of missing()) await now.rows(Math.max(0, index - shift), index + shift + 1)
  return missing().map(({ row }) => row)
}
