import type { ColDef, Column, ICellRendererParams } from 'ag-grid-community'
import { html } from 'lit-html'
import type { Row } from '../../../server/request.ts'
import { drawn } from '../../columns/drawn.ts'
import { groupRows } from '../../columns/group-rows.ts'
import type { ColumnRequest } from '../../source.ts'
import { definitionOf, fieldOf, headingOf, textIn } from '../cells/cells.ts'
import type { Grid } from '../grid.ts'
import { texts } from '../texts.ts'

export const groupColumnId = 'groups'
const indent = 18
/** On a phone the name of a group extends over its row, so the column needs space only for the other rows' content. */
const widthOnPhone = { empty: 24, withLeaves: 140 }

const phone = () => matchMedia('(width < 576px)')

/** The columns that the rows are grouped by, and the column that shows the groups. */
export class Groups {
  readonly #grid: Grid
  #columns: string[] = []
  /** The ids of the opened groups, which open again when the list is reloaded. */
  readonly opened = new Set<string>()

  constructor(grid: Grid) {
    this.#grid = grid
  }

  /** The ids of the columns, outermost first. */
  get columns(): string[] {
    return this.#columns
  }

  isGroup = (row: Row): boolean => groupRows.has(row)

  /** Group rows have ids of their own, so no list can be grouped by `id`. */
  allows = (column: Column | null): boolean => (column?.getColDef().field ?? 'id') !== 'id'

  set(columns: string[]): void {
    const { api } = this.#grid
    const known = columns.filter((id) => this.allows(api.getColumn(id)))
    if (known.join() === this.#columns.join()) return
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
    this.opened.clear()
    this.#grid.rows.reload(true)
  }

  requested = (): ColumnRequest[] =>
    this.#columns.flatMap((id) => {
      const column = this.#grid.api.getColumn(id)
      if (!column) return []
      const { aggFunc } = column.getColDef()
      return {
        id,
        displayName: headingOf(column),
        field: fieldOf(column),
        aggFunc: typeof aggFunc === 'string' ? aggFunc : '',
      }
    })

  #columnOf = (row: Row): Column | null => this.#grid.api.getColumn(groupRows.get(row)?.column ?? '')

  #nameOf(row: Row): string {
    const column = this.#columnOf(row)
    return column ? textIn(this.#grid, row, column) : ''
  }

  /** The value or text by which a group is requested from the server. */
  keyOf(row: Row, id = groupRows.get(row)?.column ?? ''): string {
    const column = this.#grid.api.getColumn(id)
    const field = column ? fieldOf(column) : id
    const text = column && definitionOf(column)?.groupsByText ? row[`${field}_txt`] : undefined
    return String(text ?? row[field] ?? '')
  }

  flip(row: Row): void {
    this.#turn([row], !this.#grid.rows.isOpen(row))
  }

  #turn(groups: Row[], isOpen: boolean): void {
    if (!groups.length) return
    for (const { id } of groups) {
      if (isOpen) this.opened.add(String(id))
      else this.opened.delete(String(id))
    }
    if (isOpen) this.#grid.rows.open(groups)
    else this.#grid.rows.close(groups)
  }

  /** Opens those groups among new rows that were open before, or that are open by default. True if there are any. */
  openAsBefore(rows: Row[], isStart: boolean): boolean {
    if (!this.#columns.length) return false
    const isWanted = (row: Row) => {
      const isFirst = groupRows.get(row)?.depth === 0
      return this.opened.has(String(row.id)) || (isStart && isFirst && this.#grid.tab.groups.areOpen)
    }
    const opening = rows.filter((row) => groupRows.has(row) && !this.#grid.rows.isOpen(row) && isWanted(row))
    this.#turn(opening, true)
    return opening.length > 0
  }

  #look(row: Row | undefined): HTMLElement {
    const group = row && groupRows.get(row)
    if (!row || !group) {
      const leaf = row && this.#grid.tab.groups.leaf?.(row)
      const step = indent * (this.#columns.length - 1)
      return drawn(leaf && html`<span class="grid-expander" style="margin-left: ${step}px"></span> ${leaf}`)
    }
    const isOpen = this.#grid.rows.isOpen(row)
    return drawn(html`<button
        type="button"
        tabindex="-1"
        class="grid-expander"
        style="margin-left: ${group.depth * indent}px"
        aria-expanded=${isOpen}
        aria-label=${isOpen ? 'Свернуть' : 'Развернуть'}
        @click=${() => this.flip(row)}
      ><i class="fas fa-chevron-${isOpen ? 'down' : 'right'}" aria-hidden="true"></i></button>
      <span class="grid-group-value">${this.#nameOf(row)}</span>
      ${row.childCount === undefined ? '' : html`<span class="grid-child-count">(${row.childCount})</span>`}`)
  }

  #width(): number {
    const { width = 250, leaf } = this.#grid.tab.groups
    return phone().matches ? widthOnPhone[leaf ? 'withLeaves' : 'empty'] : width
  }

  /** Turning a phone may change the column's width. */
  followWindow(): void {
    const { api, visit } = this.#grid
    const resize = () => api.setColumnWidths([{ key: groupColumnId, newWidth: this.#width() }])
    phone().addEventListener('change', resize, { signal: visit.signal })
  }

  /** The column that shows the groups: the first one while there are any. */
  readonly definition = (): ColDef<Row> => ({
    colId: groupColumnId,
    headerName: this.#grid.tab.groups.heading ?? texts.group,
    width: this.#width(),
    minWidth: widthOnPhone.empty,
    hide: true,
    suppressColumnsToolPanel: true,
    suppressMovable: true,
    sortable: false,
    filter: false,
    floatingFilter: false,
    valueFormatter: ({ data }) => (data && groupRows.has(data) ? this.#nameOf(data) : ''),
    cellRenderer: ({ data }: ICellRendererParams<Row>) => this.#look(data),
  })
}
