import { groupedBy } from '../../samples/records.ts'
import type { Entity, Row } from '../definition/definitions.ts'
import { blankRecord } from '../definition/field-kinds.ts'
import type { Firm } from '../firm.ts'
import type { Samples } from './samples.ts'
import { shownRecord } from './shown.ts'

export type Changes = Record<string, Row | null>

/** The records of one entity: the samples, and the changes since. */
export class Table<R extends { id: number } = Row> {
  readonly entity: Entity
  private readonly samples: Samples
  readonly firm: Firm
  private changes = new Map<number, Row | null>()
  private added: number[] = []

  constructor(entity: Entity, samples: Samples, firm: Firm) {
    this.entity = entity
    this.samples = samples
    this.firm = firm
  }

  /** Places in the list; the place of a removed record stays empty. */
  get places(): number {
    return this.samples.count + this.added.length
  }

  isTaken(place: number): boolean {
    return this.changes.get(this.idAt(place)) !== null
  }

  at(place: number): Readonly<R> | undefined {
    const changed = this.changes.get(this.idAt(place))
    return (changed === undefined ? this.samples.at(place) : (changed ?? undefined)) as R | undefined
  }

  find(id: number): Readonly<R> | undefined {
    return this.stored(id) as R | undefined
  }

  /** The records that refer to another one by this field. Indexed, so it is fast enough to call for every row. */
  pointingAt(field: keyof R & string, id: number): Readonly<R>[] {
    const index = () => groupedBy([...this], (record) => Number(record[field]))
    return this.firm.cached(`index ${this.entity.path} ${field}`, index)(id)
  }

  /** The record as clients get it, with the texts of its references and codes. */
  shown(id: number): Row | undefined {
    const record = this.stored(id)
    return record && shownRecord(record, this)
  }

  *[Symbol.iterator](): Generator<Readonly<R>> {
    for (let place = 0; place < this.places; place++) {
      const record = this.at(place)
      if (record) yield record
    }
  }

  add(values: Partial<R>): Readonly<R> {
    const id = this.nextId()
    this.added.push(id)
    return this.put({ ...blankRecord(this.entity.fields), ...values, id } as R)
  }

  /** Creates or replaces the record with this id, for records that share their id with another entity's. */
  set(id: number, values: Partial<R>): Readonly<R> {
    if (this.samples.placeOf(id) < 0 && !this.added.includes(id)) this.added.push(id)
    return this.put({ ...blankRecord(this.entity.fields), ...values, id } as R)
  }

  change(id: number, values: Partial<R>): Readonly<R> | undefined {
    const before = this.find(id)
    return before && this.put({ ...before, ...values, id })
  }

  remove(id: number) {
    if (!this.find(id)) return
    this.changes.set(id, null)
    this.firm.recordChanged()
  }

  kept(): Changes {
    return Object.fromEntries(this.changes)
  }

  restore(kept: Changes) {
    this.changes = new Map(Object.entries(kept).map(([id, row]) => [Number(id), row]))
    this.added = [...this.changes.keys()].filter((id) => this.samples.placeOf(id) < 0)
  }

  private stored(id: number): Row | undefined {
    const changed = this.changes.get(id)
    if (changed !== undefined) return changed ?? undefined
    const place = this.samples.placeOf(id)
    return place < 0 ? undefined : this.samples.at(place)
  }

  private put(record: R): R {
    this.changes.set(record.id, record)
    this.firm.recordChanged()
    return record
  }

  private idAt(place: number): number {
    return place < this.samples.count ? this.samples.idAt(place) : this.added[place - this.samples.count]!
  }

  private nextId(): number {
    return Math.max(this.samples.lastId, this.added.at(-1) ?? 0) + 1
  }
}
