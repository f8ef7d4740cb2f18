/*
 * Keeps the list of columns that rows are grouped by and draws the column that shows the groups.
 * `set` is the entry point: it stores the ids, swaps the visibility of the affected columns and
 * reloads the rows, and `questions` then describes the same columns in the same order. Whether a
 * row is a group, and at which depth, is looked up in `groupRows`, which this class only reads.
 * Opening and closing work only while the grid's rows are `ServerRows`.
 */
import type { ColDef, Column, ICellRendererParams } from 'ag-grid-community'
import { html } from 'lit-html'
import type { Row } from '../../server/request.ts'
import { drawn } from '../columns/drawn.ts'
import { groupRows } from '../columns/group-rows.ts'
import type { ColumnQuestion } from '../source.ts'
import { fieldOf, headingOf, textIn } from './cells.ts'
import type { Grid } from './grid.ts'
import { ServerRows } from './rows/server-rows.ts'
import { texts } from './texts.ts'

export const groupColumnId = 'groups'
/**
 * Pixels per level: a group at depth 2 starts 36 px from the left.
 */
const indent = 18

/** The columns that the rows are grouped by, and the column that shows the groups. */
export class Groups {
  readonly #grid: Grid
  #columns: string[] = []

  constructor(grid: Grid) {
    this.#grid = grid
  }

  /** The ids of the columns, outermost first. */
  get columns(): string[] {
    return this.#columns
  }

  isGroup = (row: Row): boolean => groupRows.has(row)

  set(columns: string[]): void {
    const { api } = this.#grid
    // Ids that the grid has no column for are dropped, so a remembered list may name columns that
    // are gone.
    const known = columns.filter((id) => api.getColumn(id))
    // This and the two differences below need the old list, so they come before the assignment.
    // Going from a, b to b, c hides c, shows a again and leaves b alone.
    const isSame = known.join() === this.#columns.join()
    const added = known.filter((id) => !this.#columns.includes(id))
    const removed = this.#columns.filter((id) => !known.includes(id))
    this.#columns = known
    api.applyColumnState({
      state: [
        { colId: groupColumnId, hide: known.length === 0 },
        ...added.map((colId) => ({ colId, hide: true })),
        ...removed.map((colId) => ({ colId, hide: false })),
      ],
    })
    // The column state is applied even for an unchanged list, but the rows are loaded again only
    // for a different one. Order counts: a, b and b, a are different groupings.
    if (!isSame) this.#grid.rows.reload(true)
  }

  questions = (): ColumnQuestion[] =>
    this.#columns.flatMap((id) => {
      const column = this.#grid.api.getColumn(id)
      return column ? [{ id, displayName: headingOf(column), field: fieldOf(column) }] : []
    })

  #columnOf = (row: Row): Column | null => this.#grid.api.getColumn(groupRows.get(row)?.column ?? '')

  /** What a group is called, which is also its key on the server. */
  #keyOf(row: Row): string {
    const column = this.#columnOf(row)
    return column ? textIn(this.#grid, row, column) : ''
  }

  async flip(row: Row): Promise<void> {
    const { rows } = this.#grid
    if (!(rows instanceof ServerRows)) return
    // Closing is immediate, while opening is awaited, so callers can wait for it.
    if (rows.isOpen(row)) rows.close(row)
    else await rows.open(row, this.#keyOf(row))
  }

  /** Opens or closes the groups of the first level. */
  async all(isOpen: boolean): Promise<void> {
    const { rows } = this.#grid
    if (!(rows instanceof ServerRows)) return
    const first = [...rows.loaded()].filter((row) => groupRows.get(row)?.depth === 0)
    // Only groups in the wrong state are flipped, since `flip` toggles and would undo the others.
    // They open side by side.
    await Promise.all(first.filter((row) => rows.isOpen(row) !== isOpen).map((row) => this.flip(row)))
  }

  #look(row: Row | undefined): HTMLElement {
    const { rows } = this.#grid
    const group = row && groupRows.get(row)
    // A row that is no group shows the screen's `leaf` content, if there is any, and a missing row
    // shows nothing.
    if (!row || !group) return drawn(row ? (this.#grid.tab.groups.leaf?.(row) ?? '') : '')
    const isOpen = rows instanceof ServerRows && rows.isOpen(row)
    return drawn(html`<button
        type="button"
        tabindex="-1"
        class="grid-expander"
        style="margin-left: ${group.depth * indent}px"
        aria-expanded=${isOpen}
        aria-label=${isOpen ? 'Свернуть' : 'Развернуть'}
        @click=${() => this.flip(row)}
      ><i class="fas fa-chevron-${isOpen ? 'down' : 'right'}" aria-hidden="true"></i></button>
      <span class="grid-group-value">${this.#keyOf(row)}</span>
      ${row.childCount === undefined ? '' : html`<span class="grid-child-count">(${row.childCount})</span>`}`)
  }

  /** The first column while there are groups. */
  readonly definition = (): ColDef<Row> => ({
    colId: groupColumnId,
    headerName: this.#grid.tab.groups.heading ?? texts.group,
    width: this.#grid.tab.groups.width ?? 250,
    hide: true,
    suppressColumnsToolPanel: true,
    suppressMovable: true,
    sortable: false,
    filter: false,
    floatingFilter: false,
    valueFormatter: ({ data }) => (data && groupRows.has(data) ? this.#keyOf(data) : ''),
    cellRenderer: ({ data }: ICellRendererParams<Row>) => this.#look(data),
  })
}
