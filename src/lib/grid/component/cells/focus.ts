import type { Row } from '../../../server/request.ts'
import type { Grid } from '../grid.ts'

/** The cell that the keyboard acts on. Rows move under it, and it goes with its record. */
export class Focus {
  readonly #grid: Grid
  #record: Row | undefined

  constructor(grid: Grid) {
    this.#grid = grid
  }

  start(): void {
    const { api } = this.#grid
    api.addEventListener('cellFocused', () => {
      const focused = api.getFocusedCell()
      this.#record = focused ? this.#grid.shownAt(focused.rowIndex) : undefined
    })
  }

  /** Rows have been drawn anew. Where the record has gone out of sight, no key may reach the one in its place. */
  follow(): void {
    const { api, host, rows } = this.#grid
    const focused = api.getFocusedCell()
    if (!focused || !this.#record || this.#isOn(focused.rowIndex)) return
    const place = rows.placeOf(this.#record)
    const isDrawn = place !== undefined && host.querySelector(`.ag-row[row-index="${place}"]`) !== null
    // Its block is still to be drawn.
    if (isDrawn && !this.#isOn(place)) return
    const hasFocus = document.activeElement?.closest('.ag-row') && host.contains(document.activeElement)
    if (isDrawn && hasFocus) return api.setFocusedCell(place, focused.column)
    api.clearFocusedCell()
    if (!hasFocus) return
    host.tabIndex = -1
    host.focus({ preventScroll: true })
  }

  #isOn = (index: number) => String(this.#grid.shownAt(index)?.id) === String(this.#record?.id)
}
