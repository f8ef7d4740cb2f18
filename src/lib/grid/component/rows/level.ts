import type { Row } from '../../../server/request.ts'

export interface Block {
  startRow: number
  endRow: number
  groupKeys: string[]
}

export interface LoadedBlock {
  rows: Row[]
  /** The number of rows in this level on the server. */
  count: number
  /** Rows that were removed while the request was running. */
  removed?: Row[]
}

export type LoadBlock = (block: Block) => Promise<LoadedBlock>

export interface OpenedGroup {
  place: number
  level: Level
}

export interface LoadedRow {
  row: Row
  level: Level
  place: number
  /** Its place on screen. */
  index: number
}

/** The number of blocks that a level keeps; the ones loaded first are dropped first. */
const mostBlocks = 1000

/** The rows of one level: the whole list, or the rows of an opened group. Loaded in blocks. */
export class Level {
  readonly groupKeys: string[]
  readonly opened: OpenedGroup[] = []
  /** The number of rows on the server; undefined before the first reply. */
  count: number | undefined
  readonly #loadBlock: LoadBlock
  readonly #size: number
  readonly #blocks = new Map<number, Row[]>()
  readonly #loading = new Map<number, Promise<void>>()

  constructor(loadBlock: LoadBlock, size: number, groupKeys: string[] = []) {
    this.#loadBlock = loadBlock
    this.#size = size
    this.groupKeys = groupKeys
  }

  /** The number of rows on screen, including those of opened groups. */
  get height(): number {
    return this.opened.reduce((sum, { level }) => sum + level.height, this.count ?? 0)
  }

  /** The level of a row on screen, and its place there. */
  locate(index: number): { level: Level; place: number } {
    let place = index
    for (const group of this.opened) {
      if (place <= group.place) break
      const below = place - group.place - 1
      if (below < group.level.height) return group.level.locate(below)
      place -= group.level.height
    }
    return { level: this, place }
  }

  at(place: number): Row | undefined {
    return this.#blocks.get(this.#blockOf(place))?.[place % this.#size]
  }

  /** Loads the block with a place. Several callers share one request. */
  load(place: number): Promise<void> {
    const number = this.#blockOf(place)
    const loading = this.#loading.get(number) ?? this.#load(number)
    this.#loading.set(number, loading)
    return loading
  }

  async #load(number: number): Promise<void> {
    const startRow = number * this.#size
    try {
      const {
        rows,
        count,
        removed = [],
      } = await this.#loadBlock({
        startRow,
        endRow: startRow + this.#size,
        groupKeys: this.groupKeys,
      })
      this.count = Math.max(count, startRow + rows.length)
      this.#blocks.delete(number)
      const block = this.#filledUp([...rows], startRow)
      this.#blocks.set(number, block)
      for (const row of removed) this.remove(startRow + block.indexOf(row))
      if (this.#blocks.size > mostBlocks) this.#blocks.delete(this.#blocks.keys().next().value!)
    } finally {
      this.#loading.delete(number)
    }
  }

  /** Adds empty rows if the server gives fewer than it has counted. Otherwise the list would request them for ever. */
  #filledUp(rows: Row[], startRow: number): Row[] {
    const expected = Math.min(this.#size, this.count! - startRow)
    return rows.length < expected
      ? [...rows, ...Array.from({ length: expected - rows.length }, (): Row => ({ id: '' }))]
      : rows
  }

  open(place: number, level: Level): void {
    this.opened.push({ place, level })
    this.opened.sort((one, other) => one.place - other.place)
  }

  close(place: number): void {
    const index = this.opened.findIndex((group) => group.place === place)
    if (index >= 0) this.opened.splice(index, 1)
  }

  /** Removes a row. The following rows move up; gaps at the end of loaded blocks are requested again. */
  remove(place: number): void {
    const first = this.#blockOf(place)
    this.#blocks.get(first)?.splice(place % this.#size, 1)
    for (const number of [...this.#blocks.keys()].sort((one, other) => one - other)) {
      if (number <= first) continue
      const moved = this.#blocks.get(number)!.shift()
      if (moved) this.#blocks.get(number - 1)?.push(moved)
    }
    this.count = Math.max(0, (this.count ?? 0) - 1)
    this.close(place)
    for (const group of this.opened) if (group.place > place) group.place--
  }

  /**
   * All loaded rows, including those of opened groups, each with its level, its place there and its place on screen.
   */
  *loaded(start = 0): Generator<LoadedRow> {
    let next = 0
    let below = 0
    for (const [number, rows] of [...this.#blocks].sort(([one], [other]) => one - other))
      for (const [offset, row] of rows.entries()) {
        const place = number * this.#size + offset
        while (this.opened[next] && this.opened[next]!.place < place)
          below += this.opened[next++]!.level.height
        const index = start + place + below
        yield { row, level: this, place, index }
        const group = this.opened[next]
        if (group?.place === place) yield* group.level.loaded(index + 1)
      }
  }

  #blockOf(place: number): number {
    return Math.floor(place / this.#size)
  }
}
