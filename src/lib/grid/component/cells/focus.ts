import type { Column } from 'ag-grid-community'
import type { Row } from '../../../server/request.ts'
import type { Grid } from '../grid.ts'

/** The cell that the keyboard acts on. Rows move under it, and it goes with its record. */
export class Focus {
  readonly #grid: Grid
  #record: Row | undefined
  /** Where the focus was when rows moved while the user was in a dialog or a menu. */
  #left: Column | undefined

  constructor(grid: Grid) {
    this.#grid = grid
  }

  start(): void {
    const { api, host, visit } = this.#grid
    api.addEventListener('cellFocused', () => this.#read())
    visit.on(host, 'focusin', () => this.#return())
  }

  #read(): void {
    const focused = this.#grid.api.getFocusedCell()
    this.#record = focused ? this.#grid.shownAt(focused.rowIndex) : undefined
    this.#grid.ranges.followFocus()
  }

  /** Rows have been drawn anew. Where the record has gone out of sight, no key may reach the one in its place. */
  readonly follow = (): void => {
    const { api, host, rows, ranges, edits } = this.#grid
    const focused = api.getFocusedCell()
    if (edits.isOpen()) return void edits.whenStill(this.follow)
    if (!focused || !this.#record) return
    if (this.#isRecord(rows.at(focused.rowIndex))) return void ranges.followFocus()
    const place = rows.placeOf(this.#record)
    const isDrawn = this.#isDrawn(place)
    // Its block is still to be drawn.
    if (isDrawn && !this.#isRecord(this.#grid.shownAt(place))) return
    const isHere = host.contains(document.activeElement) && document.activeElement?.closest('.ag-row')
    if (isDrawn && isHere) return void api.setFocusedCell(place, focused.column)
    api.clearFocusedCell()
    this.#left = isDrawn ? focused.column : undefined
    if (!isHere) return
    host.tabIndex = -1
    host.focus({ preventScroll: true })
  }

  /** A closed dialog gives the focus back to the place that it was opened from. */
  #return(): void {
    const { api, rows } = this.#grid
    const [column, place] = [this.#left, this.#record && rows.placeOf(this.#record)]
    this.#left = undefined
    if (column && !api.getFocusedCell() && this.#isDrawn(place)) api.setFocusedCell(place, column)
  }

  #isDrawn = (place: number | undefined): place is number =>
    place !== undefined && this.#grid.host.querySelector(`.ag-row[row-index="${place}"]`) !== null

  #isRecord = (row: Row | undefined) => String(row?.id) === String(this.#record?.id)
}
