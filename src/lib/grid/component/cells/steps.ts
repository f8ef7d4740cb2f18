import type { Row } from '../../../server/request.ts'
import type { Grid } from '../grid.ts'

interface Change {
  id: Row['id']
  field: string
  before: unknown
  after: unknown
  /** Other cells of the row that the screen has computed from this one. */
  others?: { before: Partial<Row>; after: Partial<Row> }
}

const mostSteps = 20

/** Undo and redo for the user's edits. */
export class Steps {
  readonly #grid: Grid
  readonly #done: Change[][] = []
  readonly #undone: Change[][] = []
  /** The step that collects the present changes. */
  #open: Change[] | undefined

  constructor(grid: Grid) {
    this.#grid = grid
  }

  /** The last change. */
  get latest(): Change | undefined {
    return (this.#open ?? this.#done.at(-1))?.at(-1)
  }

  /** Changes that are undone together. */
  inOneStep(change: () => void): void {
    const step: Change[] = []
    this.#open = step
    try {
      change()
    } finally {
      this.#open = undefined
      if (step.length) this.note(step)
    }
  }

  note(step: Change[]): void {
    if (this.#open) {
      this.#open.push(...step)
      return
    }
    this.#done.push(step)
    if (this.#done.length > mostSteps) this.#done.shift()
    this.#undone.length = 0
  }

  undo = (): void => this.#step(this.#done, this.#undone, 'before')
  redo = (): void => this.#step(this.#undone, this.#done, 'after')

  /** A row that is no longer loaded is changed on the server only. */
  #step(from: Change[][], to: Change[][], which: 'before' | 'after'): void {
    const step = from.pop()
    if (!step) return
    to.push(step)
    // One cell may be computed from another, so undo goes through the changes in reverse.
    const changes = which === 'before' ? step.toReversed() : step
    for (const { id, field, [which]: value, others } of changes) {
      const [row] = this.#grid.rows.withId(id)
      if (!row) {
        this.#grid.saves.send(id, field, value)
        continue
      }
      this.#grid.edits.change(row, field, value, 'undo')
      if (others) this.#grid.redrawRow(Object.assign(row, others[which]))
    }
    const [{ id, field } = {}] = step
    const place = this.#grid.api.getRowNode(String(id))?.rowIndex
    if (field && typeof place === 'number') {
      this.#grid.api.ensureIndexVisible(place)
      this.#grid.api.setFocusedCell(place, field)
    }
  }
}
