import type { GridOptions } from 'ag-grid-community'
import { render } from 'lit-html'
import type { Content } from '../dialog/question.ts'
import { loadingState } from '../page/states.ts'
import { expose } from '../registry.ts'
import { currentVisit } from '../routes.ts'
import type { Row } from '../server/request.ts'
import type { Visit } from '../visit.ts'
import { columnTypes, format, ValueTXT } from './column-types.ts'
import type { EditedCell, Grid } from './component/grid.ts'
import type { Returning } from './component/tools/remembered.ts'
import { type FilterModel, GridInterface } from './interface.ts'
import type { MenuEntry } from './menu-entry.ts'
import { actOnRow, followRow, type RowClick } from './opening.ts'
import type { RowSource } from './source.ts'

interface Selecting {
  rowSelection?: 'single' | 'multiple'
  /** A click adds or removes its row. */
  rowMultiSelectWithClick?: boolean
  /** Ctrl and a click don't deselect a row. */
  suppressRowDeselection?: boolean
  isRowSelectable?: (place: { data: Row }) => boolean
}

interface Handlers {
  onRowClicked?: (click: RowClick) => void
  onRowDoubleClicked?: (click: RowClick) => void
  onCellMouseDown?: (click: RowClick) => void
  onCellValueChanged?: (cell: EditedCell) => void
}

/** The options of ag-grid. Selection, clicks and menus are handled by the client, so they have types of their own. */
export interface TabOptions
  extends Omit<GridOptions<Row>, keyof Selecting | keyof Handlers | 'getContextMenuItems'>,
    Selecting,
    Handlers {
  api: GridInterface
  /** The menu of a row; `node` is undefined outside the rows. */
  getContextMenuItems?: (place: { node?: { data?: Row }; api: GridInterface }) => MenuEntry[]
}

let loaded: typeof import('./component/grid.ts') | undefined

/** Importing takes some milliseconds even if the code is loaded already. */
const component = async () => {
  loaded ??= await import('./component/grid.ts')
  return loaded
}

/** Controls as markup or a template, or a function that renders them each time. */
export type Tools = Content | (() => Content)

export type Tool =
  | 'search'
  | 'blockSize'
  | 'reload'
  | 'resetFilters'
  | 'export'
  | 'copyDown'
  | 'tableMode'
  | 'saveFilters'
  | 'views'

/** The first groups of a list, and how they look. */
export interface StartGroups {
  columns: string[]
  heading?: string
  width?: number
  /** The text of an ordinary row in the column of the groups. */
  leaf?(row: Row): string
  /** The groups of the first level open whenever the list is loaded. */
  areOpen?: boolean
}

/** A list on a page: its options before the start, and its functions afterwards. */
export class JTab {
  readonly name: string
  readonly tab: TabOptions
  readonly format = format
  readonly ValueTXT = ValueTXT
  /** Controls of the screen: first and last among the tools, and at the right end. */
  fbtn: Tools = ''
  lbtn: Tools = ''
  mbtn: Tools = ''
  /** Tools that this grid doesn't have. */
  without: Tool[] = []
  /** Loads the rows, if the page holds them itself. */
  loadRows?: () => Promise<Row[]>
  /** The name under which its filters and columns are remembered. */
  stateName: string
  /** Whether the grid is on the page, or about to be. */
  isShown = false
  datasource?: RowSource
  height = 700
  groups: StartGroups = { columns: [] }
  /** The filters at the first visit, and those that the address asks for. */
  firstFilter?: FilterModel
  askedFilter?: FilterModel
  loaded?: () => void
  /** In table mode cells are selected, copied and edited. In row mode a click opens the row. */
  isTableMode = true
  /** The toolbar has the switch for group edit. */
  offersGroupEdit = false
  #grid?: Grid

  constructor(name: string) {
    this.name = name
    this.stateName = name
    const api = new GridInterface()
    api.thisTabName = name
    this.tab = { columnTypes: columnTypes(), rowModelType: 'infinite', api }
  }

  /** Builds the grid in its element; it ends with the visit. */
  async init(visit: Visit = currentVisit()): Promise<void> {
    const host = document.getElementById(this.name)
    if (!host || host.hasChildNodes() || host.classList.contains('grid')) return
    host.classList.add('grid')
    host.style.height = `${this.height}px`
    this.tab.api.expect()
    this.isShown = true
    if (!loaded) render(loadingState, host)
    visit.onEnd(() => this.#end())
    const { Grid } = await visit.keep(component())
    this.#grid = new Grid(this, host, visit)
    this.tab.api.attach(this.#grid)
    // Buttons may depend on the filters, which are known now.
    this.drawTools()
  }

  #end(): void {
    this.isShown = false
    this.tab.api.attach(undefined)
    this.#grid?.destroy()
    this.#grid = undefined
  }

  /** Removes the grid before its page is left. */
  destroy(): void {
    this.#end()
    if (JT[this.name] === this) delete JT[this.name]
  }

  tabtype = () => {
    this.isTableMode = !this.isTableMode
    this.#grid?.drawMode()
  }

  /** Shows the switch for group edit, turns it, or removes it (`null`). */
  groupEdit = (status?: boolean | null) => {
    const { api } = this.tab
    api.groupEdit = status !== null && (this.offersGroupEdit ? !api.groupEdit : Boolean(status))
    this.offersGroupEdit = status !== null
    this.#grid?.toolbar.draw()
  }

  storedRow = (row: Row): Row => this.#grid?.stored.of(row) ?? row

  /** Waits for the saves under way. */
  async storedRows(rows: Row[]): Promise<Row[]> {
    await this.#grid?.saves.settled()
    return rows.map(this.storedRow)
  }

  drawTools = () => this.#grid?.toolbar.draw()
  clearSearch = () => this.#grid?.toolbar.clearSearch()
  refresh = () => this.#grid?.resetFilters()
  Tab2SaveSet = () => this.#grid?.remembered.flip()
  Save = ({ id = 0 }: { id?: number } = {}) => this.#grid?.remembered.leave(id)
  Restore = () => this.#grid?.remembered.comeBack()
  myListLoad = () => this.#grid?.views.load()
  myListEdit = (id: number) => this.#grid?.views.edit(id)
  myListAdded = () => this.#grid?.views.load()
  myListOpen = (id: number) => this.#grid?.views.open(id)
  myListRemove = (id: number) => this.#grid?.views.remove(id)
  onCellValueChanged = (cell: EditedCell) => this.#grid?.edits.save(cell)

  ClickLink = (click: RowClick, path: string, endID = true) =>
    followRow(this, click, endID ? `${path}${click.data?.id ?? ''}` : path)
  ClickFunc = (click: RowClick, act: (click: RowClick) => void) => actOnRow(this, click, act)
}

/** The grids by the ids of their elements. After its page was left, a grid ignores all calls. */
export const JT: Record<string, JTab> = expose('JT', {})

/** Filters, columns, opened and selected rows of each list whose record is being visited. */
export const TabJSSave: Record<string, Returning> = expose('TabJSSave', {})

/** A grid for an empty element; false if the element is missing or not empty. */
export function JTabCreat(name: string): JTab | false {
  const host = document.getElementById(name)
  if (!host || host.hasChildNodes() || host.classList.contains('grid')) return false
  JT[name] = new JTab(name)
  return JT[name]
}

declare global {
  interface Window {
    JT: typeof JT
    JTabCreat: typeof JTabCreat
  }
}

expose('JTab', JTab)
expose('JTabCreat', JTabCreat)
