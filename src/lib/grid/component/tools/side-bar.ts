/*
 * Draws a grid's side bar with lit-html: two tabs and, if one is open, its panel. The open panel
 * and the typed search text are kept in fields, and handlers change these or the grid and then
 * draw the whole bar again. Clicks and drops both lead to the same grouping step. The constructor
 * draws the closed bar, and start() must follow for the bar to react to changes made elsewhere in
 * the grid.
 */
import type { Column } from 'ag-grid-community'
import { html, nothing, render, type TemplateResult } from 'lit-html'
import '../../../../assets/styles/lists/grid-side.css'
import { comparable } from '../../../text/comparable.ts'
import { headingOf } from '../cells/cells.ts'
import type { Grid } from '../grid.ts'
import { texts } from '../texts.ts'
import { FilterPanel } from './filter-panel.ts'

/**
 * The data type under which a column's id travels during a drag. Dragged plain text or files have
 * no data of this type, so a drop of them is ignored.
 */
const dragged = 'text/x-column'

type Panel = 'columns' | 'filters'

/** The bar at the right of a grid: its columns, its groups and all filters. */
export class SideBar {
  readonly #grid: Grid
  readonly #element: HTMLElement
  readonly #filters: FilterPanel
  /**
   * Undefined while the bar is closed and only the tabs show.
   */
  #panel: Panel | undefined
  #typed = ''

  constructor(grid: Grid, element: HTMLElement) {
    this.#grid = grid
    this.#element = element
    this.#filters = new FilterPanel(grid)
    this.draw()
  }

  /**
   * A changed filter redraws the bar whichever panel is open, while column events matter only when
   * the column list is on screen. The grid's api is read here, so it must exist by the time of
   * this call.
   */
  start(): void {
    const { api } = this.#grid
    api.addEventListener('filterChanged', () => this.draw())
    for (const event of ['columnVisible', 'columnMoved'] as const)
      api.addEventListener(event, () => this.#panel === 'columns' && this.draw())
  }

  draw(): void {
    const tab = (panel: Panel, icon: string) => html`<button
      type="button"
      class="grid-side-tab"
      aria-expanded=${this.#panel === panel}
      @click=${() => this.#show(panel)}
    ><span class="grid-side-label"><i class=${icon} aria-hidden="true"></i> <span>${texts[panel]}</span></span></button>`
    // Functions, not finished templates: only the open panel is built, and a closed bar never asks
    // the api for columns.
    const panels = { columns: () => this.#columns(), filters: () => this.#filters.view() }
    render(
      html`${this.#panel ? html`<div class="grid-side-panel">${panels[this.#panel]()}</div>` : nothing}
        <div class="grid-side-tabs">
          ${tab('columns', 'fas fa-table-columns')} ${tab('filters', 'fas fa-filter')}
        </div>`,
      this.#element,
    )
  }

  #show(panel: Panel): void {
    // A click on the tab of the open panel closes it; a click on the other tab switches.
    this.#panel = this.#panel === panel ? undefined : panel
    this.draw()
  }

  #columns(): TemplateResult {
    const { api } = this.#grid
    // The api may have no columns yet, which gives an empty list. Columns that opt out of the tool
    // panel are missing from the count and from the "select all" box too.
    const columns = api.getColumns()?.filter((column) => !column.getColDef().suppressColumnsToolPanel) ?? []
    // The search narrows only the list below. The "select all" box still shows and switches all
    // the listed columns, including those that don't match the typed text.
    const found = columns.filter((column) => comparable(headingOf(column)).includes(comparable(this.#typed)))
    // Of 10 columns, 10 visible ones tick the box, 4 make it indeterminate and 0 leave it empty.
    const shown = columns.filter((column) => column.isVisible()).length
    return html`${this.#grid.tab.datasource ? this.#pivotMode() : nothing}
      <input
        type="search"
        class="form-control form-control-sm"
        placeholder=${texts.searchOoo!}
        aria-label=${texts.searchOoo!}
        @input=${({ target }: Event) => {
          this.#typed = (target as HTMLInputElement).value
          this.draw()
        }}
      />
      <label class="grid-side-column">
        <input
          type="checkbox"
          .checked=${shown === columns.length}
          .indeterminate=${shown > 0 && shown < columns.length}
          @change=${({ target }: Event) => api.setColumnsVisible(columns, (target as HTMLInputElement).checked)}
        />${texts.selectAll}
      </label>
      <div class="grid-side-columns">${found.map((column, place) => this.#column(column, found[place - 1]))}</div>
      ${this.#groups()}`
  }

  /** The server arranges the rows. */
  #pivotMode = (): TemplateResult => html`<label class="grid-side-column">
      <input
        type="checkbox"
        .checked=${this.#grid.isPivotMode()}
        @change=${({ target }: Event) => this.#grid.setPivotMode((target as HTMLInputElement).checked)}
      />${texts.pivotMode}
    </label>`

  #column(column: Column, before: Column | undefined): TemplateResult {
    const { api } = this.#grid
    const parent = column.getOriginalParent()?.getColGroupDef()?.headerName
    // A group's heading is drawn where its name differs from that of the previous found column.
    // Columns of groups A, A, B, A get headings at the first, third and fourth place, so a group
    // that was split by moving columns shows its heading again.
    const isFirst = parent && parent !== before?.getOriginalParent()?.getColGroupDef()?.headerName
    const id = column.getColId()
    const drag = (event: DragEvent) => event.dataTransfer?.setData(dragged, id)
    return html`${isFirst ? html`<div class="grid-side-heading">${parent}</div>` : nothing}
      <label class="grid-side-column ${parent ? 'inner' : ''}" draggable="true" @dragstart=${drag}>
        <input
          type="checkbox"
          .checked=${column.isVisible()}
          @change=${({ target }: Event) => api.setColumnsVisible([id], (target as HTMLInputElement).checked)}
        />
        <span>${headingOf(column)}</span>
        <button
          type="button"
          ?hidden=${!this.#grid.groups.allows(column)}
          title=${texts.groupBy!}
          aria-label="${texts.groupBy} ${headingOf(column)}"
          @click=${() => this.#groupBy(id)}
        >
          <i class="fas fa-layer-group" aria-hidden="true"></i>
        </button>
      </label>`
  }

  #groupBy(id: string): void {
    const { groups } = this.#grid
    // A column that already groups the rows keeps its place, so a second click or drop doesn't
    // change the order of the groups.
    if (!groups.columns.includes(id)) groups.set([...groups.columns, id])
    this.draw()
  }

  #ungroup(id: string): void {
    const { groups } = this.#grid
    // Passes a new list instead of changing the current one; the remaining columns keep their
    // order.
    groups.set(groups.columns.filter((one) => one !== id))
    this.draw()
  }

  #groups(): TemplateResult {
    const { groups, api } = this.#grid
    const drop = (event: DragEvent) => {
      // The browser gives an empty string if the drag carries no column id.
      const id = event.dataTransfer?.getData(dragged)
      if (id) this.#groupBy(id)
    }
    // Each grouping id must belong to a column that the grid knows, as its heading is read without
    // a check.
    const chip = (id: string) => html`<span class="grid-side-group">
      ${headingOf(api.getColumn(id)!)}
      <button type="button" class="btn-close" title=${texts.ungroupBy!} aria-label=${texts.ungroupBy!} @click=${() => this.#ungroup(id)}></button>
    </span>`
    // Browsers refuse a drop unless the dragover event is cancelled, so without this handler the
    // drop would never arrive.
    return html`<div class="grid-side-groups" @dragover=${(event: Event) => event.preventDefault()} @drop=${drop}>
      <div class="grid-side-heading"><i class="fas fa-layer-group" aria-hidden="true"></i> ${texts.groups}</div>
      ${groups.columns.length ? groups.columns.map(chip) : html`<p>${texts.rowGroupColumnsEmptyMessage}</p>`}
    </div>`
  }
}
