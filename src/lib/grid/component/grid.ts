/*
 * Builds one ag-grid table with the parts around it and offers screens the calls that steer it.
 * The constructor makes the parts, the frame, the row store and then the api; #start sets the
 * groups and the mode, attaches the listeners and starts the rows. Later calls go to the api or to
 * the part that owns the state in question: rows, groups or selection. Whether rows come from a
 * ServerRows or a HeldRows store is settled once, and some calls have an effect with only one of
 * them.
 */
import { createGrid, type GridApi } from 'ag-grid-community'
import { settingsTaken } from '../../data/settings.ts'
import { toast } from '../../dialog/notice.ts'
import { openGrids } from '../../form/grids.ts'
import type { Fields } from '../../server/fields.ts'
import type { Row } from '../../server/request.ts'
import { unasked } from '../../server/request.ts'
import type { Visit } from '../../visit.ts'
import { takeRows } from '../companion.ts'
import type { ColumnState, FilterModel, GridCalls, GridNode, Refreshing, RowChange } from '../interface.ts'
import type { ListRequest, RowSource } from '../source.ts'
import type { JTab } from '../tab.ts'
import { followClipboard } from './cells/clipboard.ts'
import { Edits } from './cells/edits.ts'
import { Focus } from './cells/focus.ts'
import { GroupEdit } from './cells/group-edit.ts'
import { Marks } from './cells/marks.ts'
import { Saves } from './cells/saves.ts'
import { Steps } from './cells/steps.ts'
import { StoredRows } from './cells/stored-rows.ts'
import { fitToWindow } from './fit.ts'
import { drawFrame } from './frame.ts'
import { noteGrid } from './grid-of.ts'
import { followKeys } from './keys.ts'
import { followClicks } from './rows/clicks.ts'
import { Groups, groupColumnId } from './rows/groups.ts'
import { LateChanges } from './rows/late-changes.ts'
import { Loading } from './rows/loading.ts'
import { followColumnMenu, followSortRanks } from './tools/column-menu.ts'
import './modules.ts'
import { Ranges } from './cells/ranges.ts'
import { followTips } from './cells/tips.ts'
import { optionsOf } from './options.ts'
import { HeldRows } from './rows/held-rows.ts'
import type { GridRows } from './rows/rows.ts'
import { Selection } from './rows/selection.ts'
import { ServerRows } from './rows/server-rows.ts'
import { Remembered } from './tools/remembered.ts'
import { followRowMenu } from './tools/row-menu.ts'
import { SideBar } from './tools/side-bar.ts'
import { StatusLine } from './tools/status.ts'
import { Toolbar } from './tools/toolbar.ts'
import { Views } from './tools/views.ts'

export type { EditedCell } from './cells/edits.ts'

/** Rows rendered above and below the visible ones. */
const rowsOutOfSight = 6

/** A grid on the page: ag-grid and the parts around it, which reach each other through this object. */
export class Grid implements GridCalls {
  readonly lateChanges = new LateChanges()
  readonly tab: JTab
  readonly host: HTMLElement
  readonly visit: Visit
  readonly api: GridApi<Row>
  readonly rows: GridRows
  /**
   * Field initialisers run before the constructor's body, so the parts made here receive a grid
   * that has no tab, host, visit or api yet. Their constructors may keep the reference but must
   * not read those fields.
   */
  readonly selection = new Selection(this)
  readonly focus = new Focus(this)
  readonly ranges = new Ranges(this)
  readonly groups = new Groups(this)
  readonly marks = new Marks(this)
  readonly edits = new Edits(this)
  readonly groupEdit = new GroupEdit(this)
  readonly saves = new Saves(this)
  readonly stored = new StoredRows(this)
  readonly steps = new Steps(this)
  readonly remembered: Remembered
  readonly views = new Views(this)
  readonly loading = new Loading(this)
  readonly toolbar: Toolbar
  readonly status: StatusLine
  readonly sideBar: SideBar
  /** The record that was pressed last. Rows may move before the button is released. */
  pressed: Row | undefined
  #isPivot = false

  constructor(tab: JTab, host: HTMLElement, visit: Visit) {
    this.tab = tab
    this.host = host
    // destroy() ends this inner visit, not the one that was passed in.
    this.visit = visit.inner()
    const frame = drawFrame(this)
    this.status = new StatusLine(this, frame.status)
    this.toolbar = new Toolbar(this)
    this.remembered = new Remembered(this)
    // Chosen by the presence of a datasource at this moment. A source that is set later replaces
    // that of a ServerRows but doesn't turn a HeldRows into one.
    this.rows = tab.datasource ? new ServerRows(this, tab.datasource) : new HeldRows(this)
    // A change of its width makes ag-grid restyle everything, so the side bar is added first.
    this.sideBar = new SideBar(this, frame.side)
    this.api = createGrid(frame.table, optionsOf(this))
    // The grid is filed under its api, so this can't come earlier; until then gridOf finds nothing
    // for this table.
    noteGrid(this)
    this.#start()
  }

  #start(): void {
    const { api, tab, rows } = this
    const { onRowClicked, onCellMouseDown } = tab.tab
    // Table mode is the default for a screen that handles neither row clicks nor presses on cells.
    // It is set before drawMode(), which reads it.
    tab.isTableMode = !onRowClicked && !onCellMouseDown
    this.groups.set(tab.groups.columns)
    this.remembered.start()
    this.drawMode()
    api.addEventListener('filterChanged', () => {
      this.remembered.noteFilters()
      this.toolbar.draw()
    })
    this.sideBar.start()
    this.edits.start()
    this.focus.start()
    this.ranges.start()
    // Comes after the groups are set and remembered.start() has run, because request() reads the
    // groups, filters and sorting of the moment.
    rows.start()
    followClicks(this)
    followKeys(this)
    followClipboard(this)
    followRowMenu(this)
    followColumnMenu(this)
    followSortRanks(this)
    this.groups.followWindow()
    fitToWindow(this)
    followTips(this)
    settingsTaken.on(() => api.refreshCells({ force: true }), this.visit)
    this.#openForForms()
    this.#finishStart()
  }

  /** Everything that isn't visible at first waits until the first rows are on screen. */
  async #finishStart(): Promise<void> {
    // Only server rows are waited for. With held rows the buffer is enlarged at once, still within
    // the constructor's call.
    if (this.rows instanceof ServerRows) await this.visit.keep(this.loading.painted)
    this.api.setGridOption('rowBuffer', rowsOutOfSight)
    if (!this.tab.without.includes('views')) await this.views.load()
  }

  /** Updates or adds the rows of a saved form. */
  #openForForms(): void {
    const { tab, visit, rows } = this
    const open = {
      takeRows: (fresh: Row[]) => takeRows(tab, fresh),
      reload: () => rows.fetch(),
    }
    openGrids.set(tab.name, open)
    // Another grid with the same tab name may have registered itself since. Comparing the entry
    // keeps this grid's end from removing the newer one.
    visit.onEnd(() => openGrids.get(tab.name) === open && openGrids.delete(tab.name))
  }

  destroy(): void {
    // A value that is being typed is saved, as by a click elsewhere.
    this.api.stopEditing()
    // Runs what was registered for the end, such as removing the entry in openGrids and stopping
    // the size observer, while the api still exists.
    this.visit.end()
    this.api.destroy()
    this.toolbar.remove()
  }

  drawMode(): void {
    this.host.classList.toggle('table-mode', this.tab.isTableMode)
    this.toolbar.draw()
  }

  /** The elements of a row. With pinned columns there are several. */
  *drawnRows(): Generator<{ element: HTMLElement; index: number; row: Row }> {
    for (const element of this.host.querySelectorAll<HTMLElement>('.ag-row')) {
      const index = Number(element.getAttribute('row-index'))
      const row = this.shownAt(index)
      if (row) yield { element, index, row }
    }
  }

  /** The record that a row shows. After rows have moved ag-grid renders them a little later. */
  shownAt = (index: number): Row | undefined => this.api.getDisplayedRowAtIndex(index)?.data

  redrawRow(row: Row): void {
    // If ag-grid has no node for the row, nothing is redrawn but the status line, which is updated
    // in either case.
    const node = this.api.getRowNode(this.rows.keyOf(row))
    node?.setData(row)
    this.status.draw()
  }

  redrawCell(id: unknown, column: string): void {
    // Several loaded rows may share an id, and each of them is refreshed; rows without a node drop
    // out through the empty array.
    const rowNodes = this.rows.withId(id).flatMap((row) => this.api.getRowNode(this.rows.keyOf(row)) ?? [])
    // Without force ag-grid skips cells whose value is unchanged, though their look may have to
    // change.
    if (rowNodes.length) this.api.refreshCells({ rowNodes, columns: [column], force: true })
    this.status.draw()
  }

  request(): ListRequest {
    const sorted = this.api.getColumnState().filter(({ sort }) => sort)
    // The column state follows the order of the columns, while sortIndex holds the rank of each
    // sorting. If A has index 1 and B has index 0, the request sorts by B first and then by A.
    sorted.sort((one, other) => (one.sortIndex ?? 0) - (other.sortIndex ?? 0))
    return {
      rowGroupCols: this.groups.requested(),
      valueCols: [],
      pivotCols: [],
      pivotMode: this.#isPivot,
      filterModel: this.getFilterModel(),
      sortModel: sorted.map(({ colId, sort }) => ({ colId, sort: sort! })),
    }
  }

  quickSearch(): Fields {
    const { search } = this.toolbar
    return search ? { _GlobalSearch: search } : {}
  }

  /** Clears the filters and loads the list again. */
  resetFilters(): void {
    this.rows.reload(true)
    this.setFilterModel(null)
  }

  refreshServerSide({ purge, isUnasked }: Refreshing = {}): void {
    // Both branches return the pending work, which is passed to unasked() only when the caller
    // says that the user didn't ask for it.
    const work = purge ? this.rows.fetch() : this.rows.reload(false)
    if (isUnasked) unasked(work)
  }

  setServerSideDatasource(source: RowSource): void {
    // The new source is in place before the reload, so that the reload already uses it.
    if (this.rows instanceof ServerRows) this.rows.source = source
    this.rows.reload(true)
  }

  applyServerSideTransaction = (change: RowChange): void => this.rows.change(change)
  applyTransaction = (change: RowChange): void => this.rows.change(change)

  setRowData(rows: Row[]): void {
    // With server rows this call does nothing, as does resetRowHeights().
    if (this.rows instanceof HeldRows) this.rows.set(rows)
  }

  stopEditing(): void {
    this.api.stopEditing()
  }

  resetRowHeights(): void {
    if (this.rows instanceof HeldRows) this.api.resetRowHeights()
  }

  setFilterModel = (model: FilterModel | null): void => this.api.setFilterModel(model)
  getFilterModel = (): FilterModel => this.api.getFilterModel()
  onFilterChanged = (): void => this.api.onFilterChanged()

  /**
   * Applies remembered filters. If a column is gone its filter is too, so the user is warned that he may see more
   * rows.
   */
  restoreFilters(filters: FilterModel): void {
    this.setFilterModel(filters)
    // Reads back what ag-grid accepted. If filters for name and city are given and the city column
    // is gone, only name is in the set, and the warning appears.
    const set = this.getFilterModel()
    if (Object.keys(filters).some((column) => !(column in set)))
      toast('warning', 'Столбца, по которому отбирались строки, больше нет', 'Отбор неполный')
  }

  /** ag-grid's state of the columns, with our row groups. */
  getColumnState(): ColumnState[] {
    const groups = this.groups.columns
    return this.api.getColumnState().map((state) => {
      // Grouping is taken from our own list and overrides what ag-grid reports. With the groups
      // city and year, year gets rowGroup true and index 1, and an ungrouped column gets false and
      // null.
      const place = groups.indexOf(state.colId)
      const { width, sort, ...rest } = state
      return {
        ...rest,
        width: width ?? undefined,
        sort: sort ?? null,
        rowGroup: place >= 0,
        rowGroupIndex: place < 0 ? null : place,
      }
    })
  }

  applyColumnState({ state, applyOrder }: { state: ColumnState[]; applyOrder?: boolean }): void {
    // The filter makes a new array, so sorting it leaves the caller's state in its order. A group
    // without an index counts as 0.
    const groups = state
      .filter(({ rowGroup }) => rowGroup)
      .sort((one, other) => (one.rowGroupIndex ?? 0) - (other.rowGroupIndex ?? 0))
    // Of the group column only the width is taken over. It is put first in the new state, so it
    // stays in front when applyOrder is set.
    const own = state.filter(({ colId }) => colId !== groupColumnId)
    const width = state.find(({ colId }) => colId === groupColumnId)?.width
    // A state that says nothing of groups leaves them, as when one column is hidden.
    if (state.some(({ rowGroup }) => rowGroup !== undefined))
      this.groups.set(groups.map(({ colId }) => colId))
    // ag-grid isn't told of the row groups: both group properties are stripped, because
    // this.groups holds them.
    this.api.applyColumnState({
      state: [
        { colId: groupColumnId, width },
        ...own.map(({ rowGroup: _, rowGroupIndex: __, ...rest }) => rest),
      ],
      applyOrder,
    })
  }

  /** Restores columns, order and groups as the screen defines them. */
  resetColumns(): void {
    this.api.resetColumnState()
    // Groups aren't part of the state that ag-grid resets, so they are set back separately.
    this.groups.set(this.tab.groups.columns)
  }

  setRowGroupColumns = (columns: string[]): void => this.groups.set(columns)
  getRowGroupColumns = (): string[] => this.groups.columns

  isPivotMode = (): boolean => this.#isPivot

  setPivotMode(isOn: boolean): void {
    // Setting the mode that is already on must not load the list again.
    if (isOn === this.#isPivot) return
    // Changed before the reload, because request() sends this value as pivotMode.
    this.#isPivot = isOn
    this.sideBar.draw()
    this.rows.reload(true)
  }

  selectAll = (): void => this.selection.all()
  getSelectedRows = (): Row[] => this.selection.rows()
  getSelectedNodes = (): GridNode[] => this.selection.rows().map(this.#nodeOf)

  /**
   * A new node is made at each call, so nodes can't be compared by identity; compare their ids
   * instead. The selection is looked up when isSelected() is called, so a node that was kept still
   * answers for the present.
   */
  #nodeOf = (row: Row): GridNode => ({
    id: String(row.id),
    data: row,
    isSelected: () => this.selection.has(row),
    setSelected: (isSelected) => this.selection.set([row], isSelected),
    // The row's own id is written last, so data with another id, or with none, still updates this
    // row.
    setData: (fresh) => this.rows.change({ update: [{ ...fresh, id: row.id }] }),
  })

  getRowNode(id: unknown): GridNode | undefined {
    // If several loaded rows have this id, the first one is returned.
    const [row] = this.rows.withId(id)
    return row && this.#nodeOf(row)
  }

  getDisplayedRowAtIndex(index: number): GridNode | undefined {
    // Asks the row store, whereas shownAt asks ag-grid, so the two may differ until ag-grid has
    // caught up with moved rows.
    const row = this.rows.at(index)
    return row && this.#nodeOf(row)
  }

  forEachNode(act: (node: GridNode) => void): void {
    // Visits only the rows that the store has loaded, which may be fewer than the list has on the
    // server.
    for (const row of this.rows.loaded()) act(this.#nodeOf(row))
  }
}
