import { html, nothing, type TemplateResult } from 'lit-html'
import type { Content } from '../dialog/question.ts'
import type { Fields } from '../server/fields.ts'
import { whenPushed } from '../server/push/push.ts'
import type { Row } from '../server/request.ts'
import { session } from '../session/session.ts'
import type { Visit } from '../visit.ts'
import type { Columns } from './columns/column.ts'
import { compiled, type Sorts } from './columns/compile.ts'
import { groupRows } from './columns/group-rows.ts'
import { type FilterModel, GridInterface } from './interface.ts'
import { type MenuEntry, menuEnd } from './menu-entry.ts'
import type { RowClick } from './opening.ts'
import { stable } from './source.ts'
import { JT, type JTab, JTabCreat, type Tool } from './tab.ts'

/** One list of the client. Everything but its name, where its rows come from and its columns has a usual answer. */
// The functions are written as methods, so that a list with its own kind of row still counts as a list.
export interface GridScreen<R extends Row = Row> {
  /** The id of the list's element, by which dialogs, pushes and stored views know it. */
  id: string
  /** The path that gives the rows block by block. Without one the page holds the rows itself. */
  path?: string
  /** What narrows the list for good; it is sent with every block. */
  data?(visit: Visit): Fields
  columns: Columns<R> | ((visit: Visit) => Columns<R>)
  /** The first order; of several columns the first one goes first. */
  sort?: Sorts
  /** The filters it starts with, unless the user has left it with others. */
  filter?(visit: Visit): FilterModel | undefined
  /** The filters that the page's address asks for; they go before all others. */
  askedFilter?(visit: Visit): FilterModel | undefined

  /** The page of a row: its address, or the address that the row's id ends. */
  link?: string | ((row: R) => string | undefined)
  /** What a click on a row does instead. */
  open?(row: R, visit: Visit): void
  /** It takes a double click, and happens in table mode too. */
  byDoubleClick?: boolean
  /** The fields of the cells that open; all of them unless said otherwise. */
  opensFrom?: string[]

  /** The green button that adds a record, first in the toolbar. */
  add?: AddButton
  /** Further controls: first and last among the tools, and at the right end. */
  tools?: { first?(visit: Visit): Content; last?(visit: Visit): Content; right?(visit: Visit): Content }
  without?: Tool[]
  /** What "reload" does where the page holds the rows. */
  onReload?(): void

  /** What a row's menu has before copy, copy with headings, fit and full screen. Groups and the empty place below have no row. */
  menu?(row: R | undefined, visit: Visit): MenuEntry[]

  /** The path that takes edited cells. */
  edit?: string
  /** Offers to give an edited value to all selected rows. */
  groupEdit?: boolean

  /** How many rows a user selects; with `toggle` each click adds one or takes it out. */
  select?: 'one' | 'many' | 'toggle'
  selectable?(row: R): boolean

  groups?: string[]
  groupColumn?: { heading?: string; width?: number; leaf?(row: R): string }
  /** The groups of the first level are open from the start. */
  groupsOpen?: boolean

  /** Pushes that bring a row: put on top, or changed where it is shown and taken out when it no longer belongs. */
  live?: { add?: string; edit?: string; gone?(row: R): boolean }

  rowClass?(row: R): string | undefined
  height?: number
  rowHeight?: number | ((row: R) => number)
}

export interface AddButton {
  label?: string
  hint: string
  icon?: string
  /** Access key. */
  access?: string
  /** Only administrators see it. */
  adminOnly?: boolean
  open(visit: Visit): void
}

/** A defined list. It is a page as it stands, or the content of a tab; from anywhere it can be asked. */
export interface List<R extends Row = Row> {
  id: string
  view: () => TemplateResult
  enter: (visit: Visit) => void
  /** The grid by its given names. Before it is started, and after its page is left, every call does nothing. */
  readonly api: GridInterface
  selected: () => R[]
  /** Loads the list anew, from the top. */
  reload: () => void
  /** Draws the screen's own tools anew. */
  drawTools: () => void
}

const absent = new GridInterface()

/**
 * Defines a list screen: `export default gridScreen(…)` is a page of its own, a tab shows it with
 * `view: letters.view, show: letters.enter`.
 */
export function gridScreen<R extends Row>(screen: GridScreen<R>): List<R> {
  const { id } = screen
  const api = () => JT[id]?.tab.api ?? absent
  return {
    id,
    view: () => html`<div id=${id}></div>`,
    enter: (visit) => start(screen, visit),
    get api() {
      return api()
    },
    selected: () => api().getSelectedRows() as R[],
    reload: () => api().refreshServerSide({ purge: true }),
    drawTools: () => JT[id]?.drawTools(),
  }
}

function start<R extends Row>(screen: GridScreen<R>, visit: Visit): void {
  const grid = JTabCreat(screen.id)
  if (!grid) return
  fillOptions(grid, screen, visit)
  fillTools(grid, screen, visit)
  grid.init(visit)
  if (screen.groupEdit) grid.groupEdit(false)
  if (screen.live) followPushes(grid.tab.api, screen.live, visit)
}

function fillOptions<R extends Row>(grid: JTab, screen: GridScreen<R>, visit: Visit): void {
  const { tab } = grid
  const { columns, path, data, select = 'one', selectable, menu, edit, rowClass, rowHeight } = screen
  tab.columnDefs = compiled(typeof columns === 'function' ? columns(visit) : columns, screen.sort)
  if (path) grid.datasource = stable(path, { data: () => data?.(visit) ?? {} })
  else tab.rowModelType = 'clientSide'
  tab.rowSelection = select === 'one' ? 'single' : 'multiple'
  tab.rowMultiSelectWithClick = select === 'toggle'
  if (selectable) tab.isRowSelectable = ({ data }) => selectable(data as R)
  if (rowClass) tab.getRowClass = ({ data }) => data && rowClass(data as R)
  if (typeof rowHeight === 'number') tab.rowHeight = rowHeight
  else if (rowHeight) tab.getRowHeight = ({ data }) => data && rowHeight(data as R)
  if (edit) {
    tab.api.editURL = edit
    tab.onCellValueChanged = grid.onCellValueChanged
  }
  const recordOf = (row?: Row) => (row && groupRows.has(row) ? undefined : (row as R | undefined))
  tab.getContextMenuItems = ({ node }) => [...(menu?.(recordOf(node?.data), visit) ?? []), ...menuEnd]
  grid.groups = { columns: screen.groups ?? [], areOpen: screen.groupsOpen, ...screen.groupColumn }
  grid.firstFilter = screen.filter?.(visit)
  grid.askedFilter = screen.askedFilter?.(visit)
  if (screen.height) grid.height = screen.height
  opening(grid, screen, visit)
}

function opening<R extends Row>(grid: JTab, screen: GridScreen<R>, visit: Visit): void {
  const { link, open, byDoubleClick, opensFrom } = screen
  const opens = ({ column }: RowClick) => !opensFrom || !column || opensFrom.includes(column.getColId())
  const address = (row: R) => (typeof link === 'string' ? `${link}${row.id}` : link?.(row))
  if (link)
    grid.tab.onRowClicked = (click) => {
      const to = opens(click) && address(click.data as R)
      if (to) grid.ClickLink(click, to, false)
    }
  else if (open && byDoubleClick)
    grid.tab.onRowDoubleClicked = (click) => opens(click) && open(click.data as R, visit)
  else if (open)
    grid.tab.onRowClicked = (click) =>
      opens(click) && grid.ClickFunc(click, () => open(click.data as R, visit))
}

function fillTools<R extends Row>(grid: JTab, screen: GridScreen<R>, visit: Visit): void {
  const { add, tools, without, onReload } = screen
  grid.fbtn = () =>
    html`${add && (!add.adminOnly || isAdministrator()) ? addButton(add, visit) : nothing}${tools?.first?.(visit)}`
  grid.lbtn = () => tools?.last?.(visit) ?? ''
  grid.mbtn = () => tools?.right?.(visit) ?? ''
  grid.without = without ?? []
  grid.onReload = onReload
}

const isAdministrator = () => Number(session.user.adm ?? 0) > 0

const addButton = ({ label, hint, icon = 'fas fa-plus', access, open }: AddButton, visit: Visit) =>
  html`<button
    type="button"
    class="btn btn-sm btn-success"
    title=${hint}
    aria-label=${hint}
    gac=${access ?? nothing}
    @click=${() => open(visit)}
  ><i class=${icon} aria-hidden="true"></i>${label ? ` ${label}` : nothing}</button>`

function followPushes<R extends Row>(
  api: GridInterface,
  { add, edit, gone }: NonNullable<GridScreen<R>['live']>,
  visit: Visit,
): void {
  if (add) whenPushed<{ data: R }>(add, ({ data }) => api.applyServerSideTransaction({ add: [data] }), visit)
  if (edit)
    whenPushed<{ data: R }>(
      edit,
      ({ data }) => api.applyServerSideTransaction(gone?.(data) ? { remove: [data] } : { update: [data] }),
      visit,
    )
}
