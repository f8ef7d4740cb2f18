import type { Row } from '../../../server/request.ts'

export interface Block {
  startRow: number
  endRow: number
  groupKeys: string[]
}

export interface LoadedBlock {
  rows: Row[]
  /** How many rows this level has on the server. */
  count: number
  /** Those of the rows that were removed while the reply was on its way. */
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

/** At most so many blocks of a level are held; those loaded longest ago go first. */
const mostBlocks = 1000

/** The rows of one level of a list: the top, or what stands below an opened group. Loaded block by block. */
export class Level {
  readonly groupKeys: string[]
  readonly opened: OpenedGroup[] = []
  /** Rows of this level on the server; unknown before the first reply. */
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

  /** Rows on screen: its own and those of its opened groups. */
  get height(): number {
    return this.opened.reduce((sum, { level }) => sum + level.height, this.count ?? 0)
  }

  /** Which level a row on screen belongs to, and its place there. */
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

  /** Loads the block that holds a place; several callers share one request. */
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

  /** A server that promises more rows than it gives leaves empty ones, not a list that asks for ever. */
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

  /** Takes a row out; the rows after it move up, and what moves out of an unloaded block is asked for again. */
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

  /** Every loaded row with its level, its place there and its place on screen, those of opened groups too. */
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
