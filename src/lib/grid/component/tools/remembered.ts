import { type Preference, preference } from '../../../preference.ts'
import type { ColumnState, FilterModel } from '../../interface.ts'
import { TabJSSave } from '../../tab.ts'
import type { Grid } from '../grid.ts'
import { readableColumns, readableFilters } from './readable.ts'

/** What a list is like while a record opened from it is being visited. */
export interface Returning {
  Filters: FilterModel
  columnState: ColumnState[]
  PivotMode: boolean
  /** The ids of the opened groups. */
  groups: string[]
  /** The id of the opened row, 0 when it had none, and where it stood. */
  selectRow: number
  place: number
  search: string
}

/** The filters that the browser keeps for a grid, and how a list comes back when a record has been visited. */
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
      search: this.#grid.toolbar.search,
    }
  }

  /** The filters that the list starts with; those the user keeps go before those it was left with. */
  start(): void {
    const grid = this.#grid
    const { firstFilter, askedFilter } = grid.tab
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

  /** The first rows are there: the list goes where it was left, and the opened row is selected. */
  async comeBack(): Promise<void> {
    const { tab, api, rows, selection } = this.#grid
    const { selectRow = 0, place = 0 } = this.#left ?? {}
    this.#left = undefined
    if (!selectRow) return
    delete TabJSSave[tab.stateName]
    if (place < api.getDisplayedRowCount()) {
      api.ensureIndexVisible(place, 'middle')
      await rows.load(place)
    }
    selection.only(rows.withId(selectRow))
  }
}
