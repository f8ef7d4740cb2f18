import type { Row } from '../../../server/request.ts'
import { oneLine } from '../../../text/one-line.ts'
import type { Grid } from '../grid.ts'

/** A typed value that the server doesn't have yet. */
interface Typed {
  value: unknown
}

/**
 * What the server has of the edited rows, and what was typed but not saved: that stays on screen, whatever the server
 * sends.
 */
export class StoredRows {
  readonly #grid: Grid
  readonly #stored = new WeakMap<Row, Row>()
  /** The latest unsaved value of each cell, by row and field. */
  readonly #unsaved = new Map<string, Map<string, Typed>>()

  constructor(grid: Grid) {
    this.#grid = grid
  }

  /** Remembers a row before it is changed. */
  keep(row: Row): void {
    if (!this.#stored.has(row)) this.#stored.set(row, { ...row })
  }

  /** The row as the server has it, without unsaved values. */
  readonly of = (row: Row): Row => (this.#typedInto(row.id)?.size && this.#stored.get(row)) || row

  #typedInto = (id: Row['id']) => this.#unsaved.get(String(id))

  note(id: Row['id'], field: string, value: unknown): Typed {
    const typed = { value }
    this.#unsaved.set(String(id), (this.#typedInto(id) ?? new Map()).set(field, typed))
    return typed
  }

  isNewest = (id: Row['id'], field: string, typed: Typed): boolean =>
    this.#typedInto(id)?.get(field) === typed

  isUnsaved = (id: Row['id'], field: string): boolean => this.#typedInto(id)?.has(field) ?? false

  get isAnyUnsaved(): boolean {
    return [...this.#unsaved.values()].some((cells) => cells.size > 0)
  }

  /** The server has this value now. */
  settle(id: Row['id'], field: string, typed: Typed): void {
    if (this.isNewest(id, field, typed)) this.#typedInto(id)?.delete(field)
    for (const row of this.#grid.rows.withId(id))
      Object.assign(this.#stored.get(row) ?? row, { [field]: typed.value })
  }

  has(id: Row['id'], field: string, value: unknown): boolean {
    const [row] = this.#grid.rows.withId(id)
    const stored = row && this.#stored.get(row)
    return stored !== undefined && oneLine(stored[field]) === oneLine(value)
  }

  /** Puts the unsaved values into rows that were loaded again. */
  keepIn(rows: Iterable<Row>): void {
    if (!this.#unsaved.size) return
    for (const row of rows) {
      if (!this.#typedInto(row.id)?.size) continue
      this.keep(row)
      Object.assign(row, this.#valuesIn(row.id))
    }
  }

  #valuesIn(id: Row['id']): Record<string, unknown> {
    return Object.fromEntries([...(this.#typedInto(id) ?? [])].map(([field, { value }]) => [field, value]))
  }

  /** Updates a row with the server's record, except for unsaved values. */
  renew(row: Row, fresh: Row): void {
    const now = { ...fresh, ...this.#valuesIn(row.id) }
    this.#stored.set(row, { ...fresh })
    for (const field of Object.keys(row)) if (!(field in now)) delete row[field]
    Object.assign(row, now)
    this.#grid.redrawRow(row)
  }
}
