/*
 * Draws a list of the columns that can be filtered, each with a button that unfolds ag-grid's own
 * filter element below it. `#opened` holds the elements of the unfolded filters by column id, and
 * every flip ends with a redraw of the side bar.
 */
import type { Column, IFilterComp } from 'ag-grid-community'
import { html, nothing, type TemplateResult } from 'lit-html'
import { headingOf } from '../cells/cells.ts'
import type { Grid } from '../grid.ts'

/** The filters of all columns, hidden ones too. */
export class FilterPanel {
  readonly #grid: Grid
  readonly #opened = new Map<string, HTMLElement>()

  constructor(grid: Grid) {
    this.#grid = grid
  }

  view(): TemplateResult {
    const columns = this.#grid.api.getColumns()?.filter((column) => column.isFilterAllowed()) ?? []
    return html`<div class="grid-side-filters">${columns.map((column) => this.#filter(column))}</div>`
  }

  #filter(column: Column): TemplateResult {
    const id = column.getColId()
    const opened = this.#opened.get(id)
    return html`<div class="grid-side-filter">
      <button type="button" aria-expanded=${Boolean(opened)} @click=${() => this.#flip(id)}>
        <i class="fas fa-chevron-${opened ? 'down' : 'right'}" aria-hidden="true"></i>
        <span>${headingOf(column)}</span>
        ${column.isFilterActive() ? html`<i class="fas fa-filter text-primary" title="Фильтр задан"></i>` : nothing}
      </button>
      ${opened ?? nothing}
    </div>`
  }

  async #flip(id: string): Promise<void> {
    // `delete` returns true if the filter was open, so this one call both tests and closes it.
    if (!this.#opened.delete(id)) {
      const filter = await this.#grid.api.getColumnFilterInstance<IFilterComp>(id)
      // Without a filter instance nothing is stored, and the column stays folded.
      if (filter) this.#opened.set(id, filter.getGui())
    }
    this.#grid.sideBar.draw()
  }
}
