import type { Row } from '../../../server/request.ts'
import type { RowChange } from '../../interface.ts'

/** Changes to rows since a request was sent. They are newer than the reply, so they override it. */
export class LateChanges {
  /** For each running request: id → the row's new state, or null if it was removed. */
  readonly #requests = new Set<Map<string, Row | null>>()

  note({ add = [], update = [], remove = [] }: RowChange): void {
    for (const changes of this.#requests) {
      for (const row of [...add, ...update]) changes.set(String(row.id), { ...row })
      for (const { id } of remove) changes.set(String(id), null)
    }
  }

  /** Waits for a reply; `current` then gives the latest state of one of its rows, or null if it was removed. */
  async during<T>(request: Promise<T>): Promise<{ reply: T; current: (row: Row) => Row | null }> {
    const changes = new Map<string, Row | null>()
    const current = (row: Row) => {
      const changed = changes.get(String(row.id))
      // If a row comes twice, each copy must be a record of its own.
      return changed === undefined ? row : changed && { ...changed }
    }
    this.#requests.add(changes)
    try {
      return { reply: await request, current }
    } finally {
      this.#requests.delete(changes)
    }
  }
}
