/*
 * Turns a list's definition into a running grid. `start` has a series of setters translate the
 * definition into options and handlers of one grid object, then initialises it, and finally
 * connects it to pushes and to the signals that its rows are outdated. Rows that stand for groups
 * are in the grid beside the records, so row classes, heights and menus check `groupRows` before
 * they hand a row to the screen's functions.
 */
import { html } from 'lit-html'
import { whenOutdated } from '../../outdated.ts'
import { channelRestored, whenPushed } from '../../server/push/push.ts'
import type { Row } from '../../server/request.ts'
import { session } from '../../session/session.ts'
import { holds } from '../../unsaved.ts'
import type { Visit } from '../../visit.ts'
import { compiled } from '../columns/compile.ts'
import { groupRows } from '../columns/group-rows.ts'
import { menuEnd, plainMenu } from '../menu-entry.ts'
import { isPlainClick, type RowClick } from '../opening.ts'
import { stable } from '../source.ts'
import { type JTab, JTabCreat } from '../tab.ts'
import type { AddButton, GridScreen } from './definition.ts'
import type { ListFace } from './face.ts'
import { type ListButton, menuEntries, renderButton } from './items.ts'

/** Builds a list in its element, unless that is missing or has one already. */
export function start<R extends Row>(screen: GridScreen<R>, list: ListFace<R>, visit: Visit): void {
  const grid = JTabCreat(screen.id)
  if (!grid) return
  setRows(grid, screen, visit)
  setOptions(grid, screen, visit)
  setEditing(grid, screen, list)
  setOpening(grid, screen, visit)
  setControls(grid, screen, list, visit)
  grid.loaded = () => screen.loaded?.(list, visit)
  grid.init(visit)
  if (screen.groupEdit) grid.groupEdit(false)
  if (screen.live) followPushes(list, screen.live, visit)
  if (screen.path) {
    holds(visit, () => list.selected().length > 1, 'rest')
    // `refresh` rather than `reload`, since the user didn't ask for it: the scroll position and
    // the selection stay.
    if (screen.live) channelRestored.on(list.refresh, visit)
    else whenOutdated(list.refresh, visit)
  }
  screen.started?.(list, visit)
}

function setRows<R extends Row>(grid: JTab, { path, data, rows }: GridScreen<R>, visit: Visit): void {
  // The fields are computed at each call of this function, not once here; without `data` they are
  // `{}`.
  if (path) grid.datasource = stable(path, { data: () => data?.(visit) ?? {} })
  else grid.tab.rowModelType = 'clientSide'
  if (rows) grid.loadRows = async () => rows(visit)
}

function setOptions<R extends Row>(grid: JTab, screen: GridScreen<R>, visit: Visit): void {
  const { tab } = grid
  const { columns, select = 'one', selectable, rowClasses = {}, rowHeight } = screen
  tab.columnDefs = compiled(typeof columns === 'function' ? columns(visit) : columns, screen.sort)
  // For `toggle` these three become multiple, true, false; for `add` multiple, true, true, so a
  // click can't take a row out; for `many` multiple, false, false.
  tab.rowSelection = select === 'one' ? 'single' : 'multiple'
  tab.rowMultiSelectWithClick = select === 'toggle' || select === 'add'
  tab.suppressRowDeselection = select === 'add'
  if (selectable) tab.isRowSelectable = ({ data }) => selectable(data as R)
  // A row that is still loading has no data, and a group is no record: neither reaches the
  // predicate. `holds` is that predicate here and hides the imported function.
  tab.rowClassRules = Object.fromEntries(
    Object.entries(rowClasses).map(([name, holds]) => [
      name,
      ({ data }) => data !== undefined && !groupRows.has(data) && holds(data as R),
    ]),
  )
  // For groups and rows without data the function gives `undefined`, which leaves them at the
  // grid's default height.
  if (typeof rowHeight === 'number') tab.rowHeight = rowHeight
  else if (rowHeight)
    tab.getRowHeight = ({ data }) => (data && !groupRows.has(data) ? rowHeight(data as R) : undefined)
  grid.groups = { columns: screen.groups ?? [], areOpen: screen.groupsOpen, ...screen.groupColumn }
  grid.firstFilter = screen.filter?.(visit)
  grid.askedFilter = screen.askedFilter?.(visit)
  if (screen.stateName) grid.stateName = screen.stateName
  if (screen.height) grid.height = screen.height
}

function setEditing<R extends Row>(grid: JTab, screen: GridScreen<R>, list: ListFace<R>): void {
  const { api } = grid.tab
  api.editURL = screen.edit ?? ''
  // The grid's own handler runs first, then `edited`, which may change further cells. Heights come
  // last, because they can depend on what `edited` has computed.
  grid.tab.onCellValueChanged = (cell) => {
    grid.onCellValueChanged(cell)
    screen.edited?.(cell.data as R, cell.column.getColId(), list)
    if (typeof screen.rowHeight === 'function') api.resetRowHeights()
  }
}

/**
 * Sets at most one click handler: `link` wins over `open`, and `byDoubleClick` over
 * `opensInTableMode`.
 */
function setOpening<R extends Row>(grid: JTab, screen: GridScreen<R>, visit: Visit): void {
  const { link, open, byDoubleClick, opensFrom } = screen
  // With `opensFrom` of `['name']` a click in `name` passes and one in `date` doesn't. A click
  // without a column passes too.
  const opens = ({ column }: RowClick) => !opensFrom || !column || opensFrom.includes(column.getColId())
  const address = (row: R) => (typeof link === 'string' ? `${link}${row.id}` : link?.(row))
  if (link)
    grid.tab.onRowClicked = (click) => {
      const to = opens(click) && address(click.data as R)
      if (to) grid.ClickLink(click, to, false)
    }
  else if (open && byDoubleClick)
    grid.tab.onRowDoubleClicked = (click) => opens(click) && open(click.data as R, visit)
  else if (open && screen.opensInTableMode)
    grid.tab.onRowClicked = (click) => opens(click) && isPlainClick(click) && open(click.data as R, visit)
  else if (open)
    grid.tab.onRowClicked = (click) =>
      opens(click) && grid.ClickFunc(click, () => open(click.data as R, visit))
}

function setControls<R extends Row>(
  grid: JTab,
  screen: GridScreen<R>,
  list: ListFace<R>,
  visit: Visit,
): void {
  const { add, buttons = [], tools, menu } = screen
  // Returns a function, so each drawing computes the buttons anew and shows a changed label or
  // `pressed`.
  const controls = (place: 'first' | 'last' | 'right') => () => {
    const all = [...addButton<R>(add, visit), ...(typeof buttons === 'function' ? buttons(visit) : buttons)]
    const here = all.filter((button) => (button.place ?? 'first') === place)
    return html`${here.map((button) => renderButton(button, list))}${tools?.[place]?.(visit)}`
  }
  grid.fbtn = controls('first')
  grid.lbtn = controls('last')
  grid.mbtn = controls('right')
  grid.without = screen.without ?? []
  const recordOf = (row?: Row) => (row && groupRows.has(row) ? undefined : (row as R | undefined))
  grid.tab.getContextMenuItems = ({ node }) => {
    if (screen.menuOnlyOnRows && !node?.data) return []
    return menu ? [...menuEntries(menu(recordOf(node?.data), visit, list), list), ...menuEnd] : plainMenu
  }
}

function addButton<R extends Row>(add: AddButton | undefined, visit: Visit): ListButton<R>[] {
  if (!add || (add.adminOnly && !(Number(session.user.adm) > 0))) return []
  const { label, hint, icon = 'fas fa-plus', access, open } = add
  // With an icon and no `label` the button shows the icon alone, and `hint` serves as its tooltip
  // and spoken name.
  return [{ name: hint, label, icon, access, look: 'primary', isCompact: true, action: () => open(visit) }]
}

function followPushes<R extends Row>(
  list: ListFace<R>,
  { add, edit, gone }: NonNullable<GridScreen<R>['live']>,
  visit: Visit,
): void {
  // Both commands share one queue, so an edit that arrives after its row's add is applied after
  // it.
  const change = inBatches(visit)
  if (add) whenPushed<{ data: R }>(add, ({ data }) => change(() => list.take([data])), visit)
  if (edit)
    whenPushed<{ data: R }>(
      edit,
      ({ data }) => change(() => (gone?.(data) ? list.remove([data.id]) : list.update(data))),
      visit,
    )
}

/**
 * Each added or removed row makes the list render all rows, so a burst of pushes is handled in batches, this far
 * apart.
 */
const batchInterval = 150

/** Runs a change at once, or with the next batch if one has just run. */
function inBatches(visit: Visit): (change: () => void) => void {
  // A change at 0 ms runs at once and starts a pause. Changes at 40 and 90 ms wait and run
  // together at 150 ms. If nothing waits at 300 ms, the pause ends and the next change runs at
  // once.
  const waiting: (() => void)[] = []
  let isPausing = false

  function runBatch() {
    isPausing = waiting.length > 0
    // The next batch is planned before the changes run, and `splice` empties the queue first, so a
    // change added meanwhile waits for that batch.
    if (isPausing) visit.after(batchInterval, runBatch)
    for (const change of waiting.splice(0))
      try {
        change()
      } catch (failure) {
        // A broken message must not stop the others.
        console.error(failure)
      }
  }

  return (change) => {
    waiting.push(change)
    if (!isPausing) runBatch()
  }
}
