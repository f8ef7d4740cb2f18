import { type Preference, preference } from '../../../preference.ts'
import type { Row } from '../../../server/request.ts'
import type { ColumnState, FilterModel } from '../../interface.ts'
import { TabJSSave } from '../../tab.ts'
import type { Grid } from '../grid.ts'
import { readableColumns, readableFilters } from './readable.ts'

/** The state of a list while the user visits one of its records. */
export interface Returning {
  Filters: FilterModel
  columnState: ColumnState[]
  PivotMode: boolean
  /** The ids of the opened groups. */
  groups: string[]
  /** The id of the opened row (0 if it had none), and its place. */
  selectRow: number
  place: number
  /** The selected rows by their ids. They may still change if the record was opened in a new window. */
  selected: ReadonlyMap<string, Row>
  search: string
}

/** The filters that the browser remembers for a grid, and its state while a record is visited. */
export class Remembered {
  readonly #grid: Grid
  readonly #filters: Preference<FilterModel | undefined>
  readonly #columns: Preference<ColumnState[] | undefined>
  #left: Returning | undefined

  constructor(grid: Grid) {
    this.#grid = grid
    this.#filters = preference<FilterModel | undefined>(
      `saveFilter_${grid.tab.stateName}`,
      'browser',
      undefined,
    )
    this.#columns = preference<ColumnState[] | undefined>(
      `saveFilterCS_${grid.tab.stateName}`,
      'browser',
      undefined,
    )
  }

  /** Switches the remembered filters on or off. */
  flip(): void {
    const { api: own } = this.#grid.tab.tab
    own.autoSaveFilter = !own.autoSaveFilter
    if (own.autoSaveFilter) {
      this.#filters.set(own.getFilterModel())
      this.#columns.set(own.getColumnState())
    } else this.#filters.remove()
    this.#grid.toolbar.draw()
  }

  noteFilters(): void {
    const { api: own } = this.#grid.tab.tab
    if (own.autoSaveFilter) this.#filters.set(own.getFilterModel())
  }

  leave(id: number): void {
    const { api: own } = this.#grid.tab.tab
    TabJSSave[this.#grid.tab.stateName] = {
      Filters: own.getFilterModel(),
      columnState: own.getColumnState(),
      PivotMode: own.isPivotMode(),
      groups: [...this.#grid.groups.opened],
      selectRow: id,
      place: this.#grid.api.getRowNode(String(id))?.rowIndex ?? 0,
      selected: this.#grid.selection.byId,
      search: this.#grid.toolbar.search,
    }
  }

  /** Sets the first filters. Those that the user has chosen to keep override those from before the visit. */
  start(): void {
    const grid = this.#grid
    const { firstFilter, askedFilter } = grid.tab
    // An old search would narrow what is asked for now.
    if (askedFilter) delete TabJSSave[grid.tab.stateName]
    const [kept, left] = [readableFilters(this.#filters.get()), TabJSSave[grid.tab.stateName]]
    const columns = kept && readableColumns(this.#columns.get())
    this.#left = left
    if (left) {
      grid.toolbar.search = left.search ?? ''
      grid.setPivotMode(left.PivotMode)
      grid.applyColumnState({ state: readableColumns(left.columnState) ?? [], applyOrder: true })
    }
    if (columns) grid.applyColumnState({ state: columns, applyOrder: true })
    for (const id of left?.groups ?? []) grid.groups.opened.add(id)
    grid.tab.tab.api.autoSaveFilter = Boolean(kept)
    const filters = askedFilter ?? kept ?? readableFilters(left?.Filters) ?? firstFilter
    if (filters && filters === kept) grid.restoreFilters(filters)
    else if (filters) grid.setFilterModel(filters)
  }

  /** When the first rows are loaded, scrolls to the opened row and selects the rows that were selected. */
  async comeBack(): Promise<void> {
    const { tab, api, rows, selection } = this.#grid
    const { selectRow = 0, place = 0, selected } = this.#left ?? {}
    this.#left = undefined
    if (!selectRow) return
    delete TabJSSave[tab.stateName]
    await rows.load(place)
    const now = rows.placeOf({ id: selectRow }) ?? place
    if (now < api.getDisplayedRowCount()) api.ensureIndexVisible(now, 'middle')
    selection.only([...rows.loaded()].filter(({ id }) => selected?.has(String(id))))
  }
}
