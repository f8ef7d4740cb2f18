import type { Row } from '../server/request.ts'
import type { RowSource } from './source.ts'

export type FilterModel = Record<string, ColumnFilter>

/** One column's filter, as it is sent, remembered and saved in views. */
export type ColumnFilter = {
  filterType: string
  type?: string
  filter?: string | number | null
  filterTo?: string | number | null
  dateFrom?: string | null
  dateTo?: string | null
  values?: string[]
  operator?: 'AND' | 'OR'
  conditions?: ColumnFilter[]
}

export interface ColumnState {
  colId: string
  hide?: boolean | null
  width?: number
  sort?: 'asc' | 'desc' | null
  sortIndex?: number | null
  pinned?: 'left' | 'right' | boolean | null
  rowGroup?: boolean | null
  rowGroupIndex?: number | null
  [field: string]: unknown
}

export interface RowChange {
  add?: Row[]
  addIndex?: number
  update?: Row[]
  remove?: Pick<Row, 'id'>[]
}

/** A loaded row, for pushes and dialogs. */
export interface GridNode {
  id: string
  data: Row
  isSelected: () => boolean
  setSelected: (isSelected: boolean) => void
  setData: (row: Row) => void
}

export interface Refreshing {
  /** Scrolls to the top. */
  purge?: boolean
  /** The user didn't ask for it: a failure only shows in the list. */
  isUnasked?: boolean
}

/** What a grid on the page can do. */
export interface GridCalls {
  refreshServerSide: (options?: Refreshing) => void
  setServerSideDatasource: (source: RowSource) => void
  applyServerSideTransaction: (change: RowChange) => void
  applyTransaction: (change: RowChange) => void
  setRowData: (rows: Row[]) => void
  resetRowHeights: () => void
  stopEditing: () => void
  setFilterModel: (model: FilterModel | null) => void
  onFilterChanged: () => void
  applyColumnState: (change: { state: ColumnState[]; applyOrder?: boolean }) => void
  setRowGroupColumns: (columns: string[]) => void
  setPivotMode: (isOn: boolean) => void
  selectAll: () => void
  getFilterModel: () => FilterModel
  getColumnState: () => ColumnState[]
  getRowGroupColumns: () => string[]
  isPivotMode: () => boolean
  getSelectedRows: () => Row[]
  getSelectedNodes: () => GridNode[]
  getRowNode: (id: unknown) => GridNode | undefined
  getDisplayedRowAtIndex: (index: number) => GridNode | undefined
  forEachNode: (act: (node: GridNode) => void) => void
}

export const severalColumns = 'several columns'

type Command = (grid: GridCalls) => void

/**
 * A grid for screens, dialogs and pushes. Calls are ignored before it is started and after its page was left. While
 * its code is still loading, they are remembered and run afterwards.
 */
export class GridInterface implements GridCalls {
  thisTabName = ''
  /** True while each change of the filters is remembered. */
  autoSaveFilter = false
  /** While true, a typed value is applied to all selected rows of the column. */
  groupEdit = false
  /** The path for edited cells. */
  editURL = ''
  /** The rows that were selected when an edit began, by column. */
  sellRanges: Record<string, string[] | typeof severalColumns> = {}
  #grid: GridCalls | undefined
  #waiting: Command[] | undefined

  /** From now on calls are remembered, until `attach`. */
  expect(): void {
    this.#waiting = []
  }

  /** The grid is ready (and gets the remembered calls), or gone. */
  attach(grid: GridCalls | undefined): void {
    const waiting = this.#waiting
    this.#grid = grid
    this.#waiting = undefined
    if (grid) for (const command of waiting ?? []) command(grid)
  }

  #tell(command: Command): void {
    if (this.#grid) command(this.#grid)
    else this.#waiting?.push(command)
  }

  refreshServerSide = (options?: Refreshing) => this.#tell((grid) => grid.refreshServerSide(options))
  setServerSideDatasource = (source: RowSource) => this.#tell((grid) => grid.setServerSideDatasource(source))
  applyServerSideTransaction = (change: RowChange) =>
    this.#tell((grid) => grid.applyServerSideTransaction(change))
  applyTransaction = (change: RowChange) => this.#tell((grid) => grid.applyTransaction(change))
  setRowData = (rows: Row[]) => this.#tell((grid) => grid.setRowData(rows))
  resetRowHeights = () => this.#tell((grid) => grid.resetRowHeights())
  stopEditing = () => this.#grid?.stopEditing()
  setFilterModel = (model: FilterModel | null) => this.#tell((grid) => grid.setFilterModel(model))
  onFilterChanged = () => this.#tell((grid) => grid.onFilterChanged())
  applyColumnState = (change: { state: ColumnState[]; applyOrder?: boolean }) =>
    this.#tell((grid) => grid.applyColumnState(change))
  setRowGroupColumns = (columns: string[]) => this.#tell((grid) => grid.setRowGroupColumns(columns))
  setPivotMode = (isOn: boolean) => this.#tell((grid) => grid.setPivotMode(isOn))
  selectAll = () => this.#tell((grid) => grid.selectAll())
  getFilterModel = () => this.#grid?.getFilterModel() ?? {}
  getColumnState = () => this.#grid?.getColumnState() ?? []
  getRowGroupColumns = () => this.#grid?.getRowGroupColumns() ?? []
  isPivotMode = () => this.#grid?.isPivotMode() ?? false
  getSelectedRows = () => this.#grid?.getSelectedRows() ?? []
  getSelectedNodes = () => this.#grid?.getSelectedNodes() ?? []
  getRowNode = (id: unknown) => this.#grid?.getRowNode(id)
  getDisplayedRowAtIndex = (index: number) => this.#grid?.getDisplayedRowAtIndex(index)
  forEachNode = (act: (node: GridNode) => void) => this.#grid?.forEachNode(act)
}
