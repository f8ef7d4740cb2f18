import { html, nothing, render } from 'lit-html'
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
  isWhole: boolean
}

const shown = (value: number) => value.toLocaleString('ru-RU', { maximumFractionDigits: 2 })

/** The line below the grid: the number of records, the number of selected rows, and the sums of the selected cells. */
export class StatusLine {
  readonly #grid: Grid
  readonly #element: HTMLElement
  /** The number of records that pass the filters. */
  found = 0
  /** The server counts groups, not records. */
  countsGroups = false
  #records = 0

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
    if (!this.countsGroups) this.count(this.found + change, this.#records + change)
  }

  #totals(): Totals {
    const totals: Totals = { count: 0, numbers: 0, sum: 0, min: Infinity, max: -Infinity, isWhole: true }
    if (!this.#grid.ranges.isWide) return totals
    for (const { rows, columns, isWhole } of this.#grid.ranges.rectangles()) {
      totals.isWhole &&= isWhole && rows.length * columns.length <= mostCells
      for (const row of rows)
        for (const column of columns) {
          const number = numberIn(this.#grid, row, column)
          totals.count++
          if (number === undefined) continue
          totals.numbers++
          totals.sum += number
          totals.min = Math.min(totals.min, number)
          totals.max = Math.max(totals.max, number)
        }
    }
    return totals
  }

  draw(): void {
    const { count, numbers, sum, min, max, isWhole } = this.#totals()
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
            numbers && isWhole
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
