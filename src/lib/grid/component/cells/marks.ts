/*
 * Keeps at most one mark per cell, keyed by record and not by position, so it stays right when
 * rows move. `set` changes the map and redraws the cell, which then gets its class from
 * `classRules` and its content from `renderer`. An `ok` ends by a timer; `send` and `err` stay
 * until the next `set`.
 */
import type { CellClassRules, ICellRendererParams } from 'ag-grid-community'
import { html } from 'lit-html'
import type { Row } from '../../../server/request.ts'
import { drawn } from '../../columns/drawn.ts'
import type { Grid } from '../grid.ts'

type Mark = 'send' | 'ok' | 'err'

const flashTime = 6000

const looks = {
  send: () => drawn(html`<i class="fas fa-spinner fa-spin" role="status" aria-label="Записывается"></i>`),
  err: () =>
    drawn(html`<i class="fas fa-triangle-exclamation text-danger" aria-hidden="true"></i>&nbsp;Ошибка!`),
}

/**
 * Ids 12 and '12' give the same key, so callers may pass either.
 */
const keyOf = (id: unknown, column: string) => `${id} ${column}`

/** The state of a cell's saving: under way, just done, or failed. */
export class Marks {
  readonly #grid: Grid
  readonly #marks = new Map<string, { mark: Mark; fade?: () => void }>()

  constructor(grid: Grid) {
    this.#grid = grid
  }

  set(id: unknown, column: string, mark?: Mark): void {
    const key = keyOf(id, column)
    // Stops the timer of an earlier `ok`, which would otherwise remove the newer mark too soon.
    this.#marks.get(key)?.fade?.()
    const fade =
      mark === 'ok' ? this.#grid.visit.after(flashTime, () => this.set(id, column, undefined)) : undefined
    if (mark) this.#marks.set(key, { mark, fade })
    else this.#marks.delete(key)
    this.#grid.redrawCell(id, column)
  }

  /**
   * The size check spares building a key for each cell while nothing is marked.
   */
  has = (mark: Mark, id: unknown, column: string): boolean =>
    this.#marks.size > 0 && this.#marks.get(keyOf(id, column))?.mark === mark

  get hasFailed(): boolean {
    return [...this.#marks.values()].some(({ mark }) => mark === 'err')
  }

  #rule =
    (mark: Mark) =>
    ({ data, column }: { data?: Row; column: string | { getColId: () => string } }) =>
      data !== undefined && this.has(mark, data.id, typeof column === 'string' ? column : column.getColId())

  readonly classRules: CellClassRules<Row> = {
    'ag-cell-api-send': this.#rule('send'),
    'ag-cell-api-ok': this.#rule('ok'),
    'ag-cell-api-err': this.#rule('err'),
  }

  /** While a cell is being saved, and after a failure, the state replaces its value. */
  readonly renderer = ({ data, column }: ICellRendererParams<Row>) => {
    const mark =
      this.#marks.size && data && column && this.#marks.get(keyOf(data.id, column.getColId()))?.mark
    // An `ok` gives undefined, so the saved value stays visible and only the class highlights it.
    return mark === 'send' || mark === 'err' ? { component: looks[mark] } : undefined
  }
}
