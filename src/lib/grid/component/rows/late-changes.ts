import type { Row } from '../../../server/request.ts'
import type { RowChange } from '../../interface.ts'

/** What has happened to rows since a request was sent. It is newer than the reply, and so goes over it. */
export class LateChanges {
  /** For each request under way: id → the row's new state, or null once it is removed. */
  readonly #requests = new Set<Map<string, Row | null>>()

  note({ add = [], update = [], remove = [] }: RowChange): void {
    for (const changes of this.#requests) {
      for (const row of [...add, ...update]) changes.set(String(row.id), { ...row })
      for (const { id } of remove) changes.set(String(id), null)
    }
  }

  /** Awaits a reply; `current` then gives the present state of one of its rows, or null for a removed one. */
  async during<T>(request: Promise<T>): Promise<{ reply: T; current: (row: Row) => Row | null }> {
    const changes = new Map<string, Row | null>()
    const current = (row: Row) => {
      const changed = changes.get(String(row.id))
      // A row that comes twice must not be one record.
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
