import type { Column } from 'ag-grid-community'
import type { Row } from '../../../server/request.ts'
import type { Grid } from '../grid.ts'

/** The focused cell. When rows move, the focus moves with its record. */
export class Focus {
  readonly #grid: Grid
  #record: Row | undefined
  /** The focused cell when rows moved while the user was in a dialog or a menu. */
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

  /** Rows were rendered again. If the focused record is no longer visible, keys must not reach the one in its place. */
  readonly follow = (): void => {
    const { api, host, rows, ranges, edits } = this.#grid
    const focused = api.getFocusedCell()
    if (edits.isOpen()) return void edits.whenStill(this.follow)
    if (!focused || !this.#record) return
    if (this.#isRecord(rows.at(focused.rowIndex))) return void ranges.followFocus()
    const place = rows.placeOf(this.#record)
    const isDrawn = this.#isDrawn(place)
    // Its rows are still to be rendered.
    if (isDrawn && !this.#isRecord(this.#grid.shownAt(place))) return
    const isHere = host.contains(document.activeElement) && document.activeElement?.closest('.ag-row')
    if (isDrawn && isHere) return void api.setFocusedCell(place, focused.column)
    api.clearFocusedCell()
    this.#left = isDrawn ? focused.column : undefined
    if (!isHere) return
    host.tabIndex = -1
    host.focus({ preventScroll: true })
  }

  /** When a dialog closes, the focus returns to the cell from which it was opened. */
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
