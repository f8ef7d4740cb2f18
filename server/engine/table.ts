/*
 * Holds an entity's records as generated samples plus a map of changes, so that only the
 * differences need keeping. Reads look in the changes first and fall back to the samples; `add`,
 * `change` and `remove` write to the changes and then call `onChange`. `kept` and `restore` carry
 * the changes out of a table and into another one.
 */
import type { Entity, Row } from './definitions.ts'
import type { Samples } from './samples.ts'

/**
 * A row is the whole record after its change, and null marks a removed one.
 */
export type Changes = Record<string, Row | null>

/** The records of one entity: the samples, with the changes made since laid over them. */
export class Table<R extends { id: number } = Row> {
  readonly entity: Entity
  private readonly samples: Samples
  private readonly onChange: () => void
  private changes = new Map<number, Row | null>()
  /**
   * Ids of added records in the order of their places; removal leaves them here, so later places
   * do not shift.
   */
  private added: number[] = []

  constructor(entity: Entity, samples: Samples, onChange: () => void) {
    this.entity = entity
    this.samples = samples
    this.onChange = onChange
  }

  /** Places of the list; a removed record leaves its place empty. */
  get places(): number {
    return this.samples.count + this.added.length
  }

  /**
   * Expects a place from 0 to `places` - 1. With 3 samples, place 3 is the first added record.
   */
  at(place: number): Readonly<R> | undefined {
    const isSample = place < this.samples.count
    const id = isSample ? this.samples.idAt(place) : this.added[place - this.samples.count]!
    const changed = this.changes.get(id)
    // Undefined means never changed, null means removed; the two must not be mixed up, or removed
    // samples would come back.
    if (changed === undefined) return (isSample ? this.samples.at(place) : undefined) as R | undefined
    return (changed ?? undefined) as R | undefined
  }

  find(id: number): Readonly<R> | undefined {
    const changed = this.changes.get(id)
    if (changed !== undefined) return (changed ?? undefined) as R | undefined
    const place = this.samples.placeOf(id)
    return (place < 0 ? undefined : this.samples.at(place)) as R | undefined
  }

  *[Symbol.iterator](): Generator<Readonly<R>> {
    for (let place = 0; place < this.places; place++) {
      const record = this.at(place)
      if (record) yield record
    }
  }

  add(values: Partial<R>): Readonly<R> {
    const blank = Object.entries(this.entity.fields).map(([name, field]) => [name, field.empty])
    const id = this.nextId()
    // Must precede `put`, which calls `onChange`: by then the new record has its place.
    this.added.push(id)
    // The id comes last so that `values` cannot override it.
    return this.put({ ...Object.fromEntries(blank), ...values, id })
  }

  change(id: number, values: Partial<R>): Readonly<R> | undefined {
    const before = this.find(id)
    return before && this.put({ ...before, ...values, id })
  }

  remove(id: number) {
    if (!this.find(id)) return
    this.changes.set(id, null)
    this.onChange()
  }

  kept(): Changes {
    return Object.fromEntries(this.changes)
  }

  restore(kept: Changes) {
    // Object keys are texts, so the ids are turned back into numbers.
    this.changes = new Map(Object.entries(kept).map(([id, row]) => [Number(id), row]))
    // Whole-number keys come out in ascending order, which keeps the highest added id last, as
    // `nextId` needs.
    this.added = [...this.changes.keys()].filter((id) => this.samples.placeOf(id) < 0)
  }

  private put(record: R): R {
    this.changes.set(record.id, record)
    this.onChange()
    return record
  }

  private nextId(): number {
    // Relies on the last sample having the highest id of the samples. If it is 5 and 6 and 7 were
    // added, the next is 8, even after 7 was removed.
    const lastSample = this.samples.count === 0 ? 0 : this.samples.idAt(this.samples.count - 1)
    return Math.max(lastSample, this.added.at(-1) ?? 0) + 1
  }
}
