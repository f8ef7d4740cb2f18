import type { Requirement } from '../../document/requirements.ts'
import type { TableSource } from '../table.ts'

/**
 * Gives the rows that have left the server's list although the protocol holds a failure for them, which has to be
 * cleared somewhere. Once shown, they stay.
 */
export function strays(source: TableSource, listed: () => Requirement[], name: string) {
  const shown = new Set<string>()
  return (failed: string[]): Requirement[] => {
    if (source.state !== 'idle') return []
    for (const id of failed) shown.add(id)
    const known = new Set(listed().map(({ id }) => String(id)))
    return [...shown]
      .filter((id) => !known.has(id))
      .map((id) => ({ id, title: `${name} ${id}: в перечне больше нет` }))
  }
}
