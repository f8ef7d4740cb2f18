import type { Column } from 'ag-grid-community'
import { html, nothing, render } from 'lit-html'
import type { Row } from '../../../server/request.ts'
import { numberIn } from '../cells/cells.ts'
import type { Grid } from '../grid.ts'
import { texts } from '../texts.ts'

const mostCells = 100_000

interface Totals {
  count: number
  numbers: number
  sum: number
  min: number
  max: number
}

const shown = (value: number) => value.toLocaleString('ru-RU', { maximumFractionDigits: 2 })

/** The selected rows of a column. A cell that was selected twice counts once. */
function rowsIn(column: Column, rectangles: { columns: Column[]; rows: Row[] }[]): Row[] {
  const parts = rectangles.filter(({ columns }) => columns.includes(column)).map(({ rows }) => rows)
  return parts.length === 1 ? parts[0]! : [...new Set(parts.flat())]
}

/** The line below the grid: the number of records, the number of selected rows, and the sums of the selected cells. */
export class StatusLine {
  readonly #grid: Grid
  readonly #element: HTMLElement
  /** The number of records that pass the filters. */
  found = 0
  /** The server counts groups, not records. */
  countsGroups = false
  /** Unknown until the first rows have come. */
  #records: number | undefined
  #frame = 0

  constructor(grid: Grid, element: HTMLElement) {
    this.#grid = grid
    this.#element = element
  }

  /** The number of records that pass the filters, and of all. */
  count(found: number, records: number, countsGroups = false): void {
    this.countsGroups = countsGroups
    this.found = found
    this.#records = records
    this.draw()
  }

  countOn(change: number): void {
    if (this.#records === undefined || this.countsGroups) return
    this.count(this.found + change, this.#records + change)
  }

  /** Sums what the server has, and only if all selected rows are loaded. */
  #totals(): Totals {
    const { ranges, stored } = this.#grid
    const totals: Totals = { count: 0, numbers: 0, sum: 0, min: Infinity, max: -Infinity }
    if (!ranges.isWide) return totals
    const rectangles = ranges.rectangles().map((one) => ({ ...one, rows: one.rows.map(stored.of) }))
    const columns = [...new Set(rectangles.flatMap(({ columns }) => columns))]
    const cells = columns.map((column) => ({ column, rows: rowsIn(column, rectangles) }))
    for (const { rows } of cells) totals.count += rows.length
    if (totals.count > mostCells || !rectangles.every(({ isWhole }) => isWhole)) return totals
    for (const { column, rows } of cells)
      for (const row of rows) {
        const number = numberIn(this.#grid, row, column)
        if (number === undefined) continue
        totals.numbers++
        totals.sum += number
        totals.min = Math.min(totals.min, number)
        totals.max = Math.max(totals.max, number)
      }
    return totals
  }

  /** Many changes are drawn once, with the next frame. */
  draw(): void {
    cancelAnimationFrame(this.#frame)
    this.#frame = requestAnimationFrame(() => this.#grid.visit.alive && this.#draw())
  }

  #draw(): void {
    if (this.#records === undefined) return
    const { count, numbers, sum, min, max } = this.#totals()
    const selected = this.#grid.selection.size
    const text = this.#records > this.found ? `${this.found} из ${this.#records}` : `${this.#records}`
    const value = (name: string, number: number) =>
      html`<span class="grid-status-value">${name}: <b>${shown(number)}</b></span>`
    render(
      html`<span class="ag-status-name-value">${this.countsGroups ? 'Всего групп: ' : 'Всего записей: '}<b class="TabRowCount">${text}</b></span>
        <span class="grid-status-selected">${selected ? value(texts.selectedRows!, selected) : nothing}</span>
        <span class="grid-status-totals">
          ${count ? value(texts.count!, count) : nothing}
          ${
            numbers
              ? [
                  value(texts.sum!, sum),
                  value(texts.average!, sum / numbers),
                  value(texts.min!, min),
                  value(texts.max!, max),
                ]
              : nothing
          }
        </span>`,
      this.#element,
    )
  }
}
