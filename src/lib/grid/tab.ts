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
  /** A click adds its row to the selected ones, or takes it out. */
  rowMultiSelectWithClick?: boolean
  /** A click with Ctrl leaves a selected row selected. */
  suppressRowDeselection?: boolean
  isRowSelectable?: (place: { data: Row }) => boolean
}

interface Handlers {
  onRowClicked?: (click: RowClick) => void
  onRowDoubleClicked?: (click: RowClick) => void
  onCellMouseDown?: (click: RowClick) => void
  onCellValueChanged?: (cell: EditedCell) => void
}

/** The options of ag-grid. Selecting, clicks and menus are done by the client itself, so these have its own types. */
export interface TabOptions
  extends Omit<GridOptions<Row>, keyof Selecting | keyof Handlers | 'getContextMenuItems'>,
    Selecting,
    Handlers {
  api: GridInterface
  /** The menu of a row; undefined off the rows. */
  getContextMenuItems?: (place: { node?: { data?: Row }; api: GridInterface }) => MenuEntry[]
}

let loaded: typeof import('./component/grid.ts') | undefined

/** The browser takes milliseconds to import even what it has already loaded. */
const component = async () => {
  loaded ??= await import('./component/grid.ts')
  return loaded
}

/** Controls of a screen: markup, a template, or what draws them anew each time. */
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

/** What the rows are grouped by when a list is started, and how that looks. */
export interface StartGroups {
  columns: string[]
  heading?: string
  width?: number
  /** What a row below the groups shows in their column. */
  leaf?(row: Row): string
  /** The groups of the first level open by themselves whenever the list is loaded. */
  areOpen?: boolean
}

/** One list on a page: its options before it is started, and what can be done with it afterwards. */
export class JTab {
  readonly name: string
  readonly tab: TabOptions
  readonly format = format
  readonly ValueTXT = ValueTXT
  /** The screen's own controls: first and last in the toolbar's group, and at its right end. */
  fbtn: Tools = ''
  lbtn: Tools = ''
  mbtn: Tools = ''
  /** Tools that this grid does without. */
  without: Tool[] = []
  /** Loads the rows of a grid whose rows the screen holds itself. */
  loadRows?: () => Promise<Row[]>
  /** The name under which its filters and columns are remembered. */
  stateName: string
  /** True from the start of `init` until the grid ends. */
  isShown = false
  datasource?: RowSource
  height = 700
  groups: StartGroups = { columns: [] }
  /** The filters of a list that nobody has left in another state, and those that an address asks for. */
  firstFilter?: FilterModel
  askedFilter?: FilterModel
  loaded?: () => void
  /** Cells are selected, copied and edited, and a click opens nothing. */
  isTableMode = true
  /** The switch for group edit stands in the toolbar. */
  offersGroupEdit = false
  #grid?: Grid

  constructor(name: string) {
    this.name = name
    this.stateName = name
    const api = new GridInterface()
    api.thisTabName = name
    this.tab = { columnTypes: columnTypes(), rowModelType: 'infinite', api }
  }

  /** Builds the grid in its element. It lives as long as the visit to its page or dialog. */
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
    // The buttons may depend on the filters, which can be read from here on.
    this.drawTools()
  }

  #end(): void {
    this.isShown = false
    this.tab.api.attach(undefined)
    this.#grid?.destroy()
    this.#grid = undefined
  }

  /** Ends the grid at once, before its page is left. */
  destroy(): void {
    this.#end()
    if (JT[this.name] === this) delete JT[this.name]
  }

  tabtype = () => {
    this.isTableMode = !this.isTableMode
    this.#grid?.drawMode()
  }

  /** Offers the switch for group edit, flips it, or with `null` takes it away. */
  groupEdit = (status?: boolean | null) => {
    const { api } = this.tab
    api.groupEdit = status !== null && (this.offersGroupEdit ? !api.groupEdit : Boolean(status))
    this.offersGroupEdit = status !== null
    this.#grid?.toolbar.draw()
  }

  storedRow = (row: Row): Row => this.#grid?.stored.of(row) ?? row

  /** Once the saves under way have ended. */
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

/** The grids by the ids of their elements. An entry stays after its page is left, and then does nothing. */
export const JT: Record<string, JTab> = expose('JT', {})

/** Filters, columns and the opened row of a list whose record is being visited. */
export const TabJSSave: Record<string, Returning> = expose('TabJSSave', {})

/** A grid for an empty element; false when there is none, or when it holds anything at all. */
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
