import type { Row } from '../../../server/request.ts'
import { Level, type LoadBlock } from './level.ts'

const sameId = (row: Row, id: unknown) => String(row.id) === String(id)

/** The rows of one request as a single sequence, in which the rows of an opened group follow their group. */
export class RowStore {
  /** Rows that were put on top since the request was sent. On the server they have other places. */
  readonly added: Row[] = []
  readonly #top: Level
  readonly #loadBlock: LoadBlock
  readonly #size: number

  constructor(loadBlock: LoadBlock, size: number) {
    this.#loadBlock = loadBlock
    this.#size = size
    this.#top = new Level(loadBlock, size)
  }

  /** The number of rows on screen; undefined before the first reply. */
  get height(): number | undefined {
    return this.#top.count === undefined ? undefined : this.added.length + this.#top.height
  }

  at(index: number): Row | undefined {
    const row = this.added[index]
    if (row) return row
    const { level, place } = this.#top.locate(index - this.added.length)
    return level.at(place)
  }

  /** The rows between two places. Missing ones are loaded; at the end of the list there may be fewer. */
  async rows(from: number, to: number): Promise<Row[]> {
    for (;;) {
      const end = Math.min(to, this.height ?? to)
      const missing = this.#firstMissing(from, end)
      if (missing === undefined)
        return Array.from({ length: end - from }, (_, index) => this.at(from + index)!)
      const { level, place } = this.#top.locate(missing - this.added.length)
      await level.load(place)
    }
  }

  /** The loaded rows between two places. */
  present = (from: number, to: number): (Row | undefined)[] =>
    Array.from({ length: Math.min(to, this.height ?? to) - from }, (_, index) => this.at(from + index))

  has = (from: number, to: number): boolean => !this.present(from, to).includes(undefined)

  /** Whether all rows of the list are loaded. */
  get isWhole(): boolean {
    return this.height !== undefined && this.#firstMissing(0, this.height) === undefined
  }

  #firstMissing(from: number, end: number): number | undefined {
    for (let index = from; index < end; index++) if (!this.at(index)) return index
    return undefined
  }

  /** Loads the beginning of a group, and returns the function that shows it below the group's row. */
  async load(group: Row, key: string): Promise<() => void> {
    const entry = this.#find(group.id)
    if (!entry || this.isOpen(group)) return () => {}
    const below = new Level(this.#loadBlock, this.#size, [...entry.level.groupKeys, key])
    await below.load(0)
    return () => {
      const now = this.#find(group.id)
      if (now && !this.isOpen(group)) now.level.open(now.place, below)
    }
  }

  close(group: Row): void {
    const entry = this.#find(group.id)
    entry?.level.close(entry.place)
  }

  isOpen(group: Row): boolean {
    const entry = this.#find(group.id)
    return Boolean(entry?.level.opened.some(({ place }) => place === entry.place))
  }

  *loaded(): Generator<Row> {
    for (const { row } of this.#entries()) yield row
  }

  /** The loaded rows with their places on screen. */
  *#entries(): Generator<{ row: Row; index: number }> {
    for (const [index, row] of this.added.entries()) yield { row, index }
    for (const { row, index } of this.#top.loaded(this.added.length)) if (row.id !== '') yield { row, index }
  }

  /** The loaded rows with an id. There are several if the list has moved on the server between two requests. */
  withId(id: unknown): Row[] {
    return [...this.loaded()].filter((row) => sameId(row, id))
  }

  /** The place on screen of the row with an id, if it is loaded. */
  placeOf(id: unknown): number | undefined {
    for (const { row, index } of this.#entries()) if (sameId(row, id)) return index
    return undefined
  }

  add(rows: Row[]): void {
    this.added.unshift(...rows)
  }

  /** A row that was put on top while the first block was on its way may be in that block too. */
  dropAdded(arrived: Row[]): void {
    const others = this.added.filter(({ id }) => !arrived.some((row) => sameId(row, id)))
    this.added.splice(0, this.added.length, ...others)
  }

  remove(id: unknown): boolean {
    const place = this.added.findIndex((row) => sameId(row, id))
    if (place >= 0) this.added.splice(place, 1)
    const entry = this.#find(id)
    entry?.level.remove(entry.place)
    return place >= 0 || Boolean(entry)
  }

  #find(id: unknown) {
    for (const entry of this.#top.loaded()) if (sameId(entry.row, id)) return entry
    return undefined
  }
}
