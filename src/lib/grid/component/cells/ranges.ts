import type { Column } from 'ag-grid-community'
import type { Row } from '../../../server/request.ts'
import { severalColumns } from '../../interface.ts'
import type { Grid } from '../grid.ts'

export interface CellPosition {
  row: number
  column: string
}

interface Range {
  from: CellPosition
  to: CellPosition
}

interface Corners {
  top: number
  bottom: number
  left: number
  right: number
}

/**
 * The selected cells: one rectangle, or several with Ctrl. The selection ends when rows are added, removed or moved.
 */
export class Ranges {
  readonly #grid: Grid
  #ranges: Range[] = []
  /** The selection before the mouse was pressed last. */
  #before: Range[] = []
  #corners: Corners[] = []
  #columns: Column[] = []
  /** The focused cell. When the focus moves, a new selection begins there. */
  #followed: CellPosition | undefined
  /** Whether the mouse was drawn over several cells since it was pressed. */
  wasDrawn = false

  constructor(grid: Grid) {
    this.#grid = grid
  }

  start(): void {
    const { api, host, visit } = this.#grid
    this.#readColumns()
    api.addEventListener('displayedColumnsChanged', () => this.#readColumns())
    visit.on(host, 'mousedown', (event) => this.#press(event))
    // ag-grid moves the focus with the first of these events, the browser with the second.
    for (const event of ['pointerdown', 'mousedown'] as const)
      host.addEventListener(event, (press) => press.shiftKey && this.#pressFurther(press), {
        signal: visit.signal,
        capture: true,
      })
  }

  followFocus(): void {
    const focused = this.#grid.api.getFocusedCell()
    const place = focused && { row: focused.rowIndex, column: focused.column.getColId() }
    if (!place || this.#indexOf(place.column) < 0) return
    if (place.row !== this.#followed?.row || place.column !== this.#followed.column) this.only(place)
  }

  #readColumns(): void {
    this.#columns = this.#grid.api.getAllDisplayedColumns()
    this.clear()
    this.followFocus()
  }

  /** The cell that contains an element of the page. */
  placeOf(target: EventTarget | null): CellPosition | undefined {
    const cell = target instanceof Element ? target.closest('.ag-cell') : null
    const row = cell?.closest('.ag-row')?.getAttribute('row-index')
    const column = cell?.getAttribute('col-id')
    return row && column ? { row: Number(row), column } : undefined
  }

  #press(event: MouseEvent): void {
    const place = this.placeOf(event.target)
    if (!place || event.button !== 0 || this.#grid.api.getEditingCells().length) return
    const others = event.ctrlKey || event.metaKey ? this.#ranges : []
    const begin = () => this.#set([...others, { from: place, to: place }])
    this.wasDrawn = false
    this.#followed = place
    // A click selects only its cell, but a double click into the selection edits all its rows.
    const isSecond = event.detail === 2 && this.#grid.tab.tab.api.groupEdit && !others.length
    if (isSecond) this.#set(this.#before)
    else this.#before = this.#ranges
    if (!isSecond || !this.isInside(place.row, place.column)) begin()
    const drawing = new AbortController()
    const { signal } = drawing
    document.addEventListener('mousemove', (move) => this.#draw(move, place, begin), { signal })
    document.addEventListener('mouseup', () => drawing.abort(), { signal })
  }

  /** With Shift the selection is extended to the clicked cell, and the focus stays. */
  #pressFurther(event: MouseEvent): void {
    const { api, host } = this.#grid
    const place = this.placeOf(event.target)
    const focused = api.getFocusedCell()
    if (!place || !focused || api.getEditingCells().length) return
    event.stopPropagation()
    if (event.type === 'pointerdown') return
    event.preventDefault()
    this.wasDrawn = false
    this.followFocus()
    this.#extendTo(place)
    // The focus may be on a button of the toolbar.
    if (!host.contains(document.activeElement)) api.setFocusedCell(focused.rowIndex, focused.column)
  }

  #draw(event: MouseEvent, start: CellPosition, begin: () => void): void {
    const under = document.elementFromPoint(event.clientX, event.clientY)
    const place = this.#grid.host.contains(under) ? this.placeOf(under) : undefined
    if (!place || (!this.wasDrawn && place.row === start.row && place.column === start.column)) return
    if (!this.wasDrawn) begin()
    this.wasDrawn = true
    this.#extendTo(place)
    // Shows the next row, so that the selection can go on beyond the table's edge.
    this.#grid.api.ensureIndexVisible(Math.max(0, place.row + Math.sign(event.movementY)))
  }

  only(place: CellPosition): void {
    this.#followed = place
    this.#set([{ from: place, to: place }])
  }

  clear(): void {
    this.#followed = undefined
    this.#before = []
    this.#set([])
  }

  /** Extends the last rectangle to another cell. */
  #extendTo(to: CellPosition): void {
    const from = this.#ranges.at(-1)?.from ?? to
    this.#set([...this.#ranges.slice(0, -1), { from, to }])
  }

  /** Moves the free corner of the last rectangle, as Shift with an arrow key does. */
  stretch(rows: number, columns: number): void {
    this.followFocus()
    const last = this.#ranges.at(-1)
    if (!last) return
    const { api } = this.#grid
    const column = this.#columns[this.#indexOf(last.to.column) + columns]?.getColId() ?? last.to.column
    const row = Math.min(Math.max(0, last.to.row + rows), api.getDisplayedRowCount() - 1)
    this.#extendTo({ row, column })
    api.ensureIndexVisible(row)
    api.ensureColumnVisible(column)
  }

  everything(): void {
    const [first, last] = [this.#columns[0], this.#columns.at(-1)]
    if (!first || !last) return
    const to = { row: this.#grid.api.getDisplayedRowCount() - 1, column: last.getColId() }
    this.#set([{ from: { row: 0, column: first.getColId() }, to }])
  }

  #set(ranges: Range[]): void {
    this.#ranges = ranges
    this.#work()
    for (const { element, index } of this.#grid.drawnRows())
      for (const cell of element.querySelectorAll('.ag-cell'))
        cell.classList.toggle('ag-cell-range-selected', this.has(index, cell.getAttribute('col-id') ?? ''))
    this.#grid.status.draw()
  }

  #indexOf = (id: string) => this.#columns.findIndex((column) => column.getColId() === id)

  #work(): void {
    this.#corners = this.#ranges.map(({ from, to }) => {
      const [one, other] = [this.#indexOf(from.column), this.#indexOf(to.column)]
      return {
        top: Math.min(from.row, to.row),
        bottom: Math.max(from.row, to.row),
        left: Math.min(one, other),
        right: Math.max(one, other),
      }
    })
  }

  isInside(row: number, id: string): boolean {
    const column = this.#indexOf(id)
    return this.#corners.some(
      ({ top, bottom, left, right }) => row >= top && row <= bottom && column >= left && column <= right,
    )
  }

  /** Whether several cells are selected. */
  get isWide(): boolean {
    return (
      this.#corners.length > 1 || this.#corners.some((one) => one.top < one.bottom || one.left < one.right)
    )
  }

  /** Whether a cell is shown as selected. A single cell only shows its focus. */
  has = (row: number, column: string): boolean => this.isWide && this.isInside(row, column)

  /** The selected cells, rectangle by rectangle, without rows that are not loaded. */
  rectangles(): { columns: Column[]; rows: Row[]; isWhole: boolean }[] {
    return this.#corners.map(({ top, bottom, left, right }) => {
      const columns = this.#columns.slice(left, right + 1)
      const rows: Row[] = []
      for (let index = top; index <= bottom; index++) {
        const row = this.#grid.rows.at(index)
        if (row) rows.push(row)
      }
      return { columns, rows, isWhole: rows.length === bottom - top + 1 }
    })
  }

  /** Whether all selected rows are loaded. The others can't be changed. */
  get isLoaded(): boolean {
    return this.rectangles().every(({ isWhole }) => isWhole)
  }

  /** The first selected row, and the columns from the first selected one on. */
  corner(): { row: number; columns: Column[] } | undefined {
    const [first] = this.#corners
    return first && { row: first.top, columns: this.#columns.slice(first.left) }
  }

  /** The ids of the selected rows of one column, or `severalColumns`. */
  idsIn(column: string): string[] | typeof severalColumns {
    const rectangles = this.rectangles()
    const isElsewhere = ({ columns }: { columns: Column[] }) =>
      columns.length !== 1 || columns[0]?.getColId() !== column
    if (rectangles.some(isElsewhere)) return severalColumns
    return [
      ...new Set(
        rectangles.flatMap(({ rows }) =>
          rows.filter((row) => !this.#grid.groups.isGroup(row)).map(({ id }) => String(id)),
        ),
      ),
    ]
  }
}
