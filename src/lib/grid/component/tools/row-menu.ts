import { openMenu, type PopupItem } from '../../../widgets/popup-menu.ts'
import { fullScreenItem } from '../../full-screen.ts'
import { type MenuEntry, type MenuItem, menuEnd, type OwnItem, selectAllItem } from '../../menu-entry.ts'
import { copy } from '../cells/clipboard.ts'
import type { Grid } from '../grid.ts'
import { texts } from '../texts.ts'

const ownItems = (grid: Grid): Record<OwnItem, MenuItem> => ({
  selectAll: selectAllItem(() => grid.selection.all()),
  copy: { name: texts.copy!, icon: 'far fa-copy', shortcut: texts.ctrlC, action: () => copy(grid, false) },
  copyWithHeaders: { name: texts.copyWithHeaders!, icon: 'far fa-copy', action: () => copy(grid, true) },
  autoSizeAll: {
    name: texts.autosizeAllColumns!,
    icon: 'fas fa-text-width',
    action: () => grid.api.autoSizeAllColumns(),
  },
  fullScreen: fullScreenItem(grid.host),
})

const filled = (entries: MenuEntry[], own: Record<OwnItem, MenuItem>): (PopupItem | 'separator')[] =>
  entries.map((entry) => {
    if (entry === 'separator') return entry
    const item = typeof entry === 'string' ? own[entry] : entry
    return { ...item, subMenu: item.subMenu && filled(item.subMenu, own) }
  })

/** A right click on a cell shows the screen's menu for its row. */
export function followRowMenu(grid: Grid): void {
  grid.visit.on(grid.host, 'contextmenu', (event) => {
    const place = grid.ranges.placeOf(event.target)
    const isTable =
      event.target instanceof Element &&
      event.target.closest('.grid-table') &&
      !event.target.closest('.ag-header, .ag-popup')
    if (!isTable || grid.api.getEditingCells().length) return
    event.preventDefault()
    if (place && !grid.ranges.isInside(place.row, place.column)) {
      grid.ranges.only(place)
      grid.api.setFocusedCell(place.row, place.column)
    }
    const row = place && grid.rows.at(place.row)
    const { getContextMenuItems, api } = grid.tab.tab
    const entries = getContextMenuItems?.({ node: row && { data: row }, api }) ?? menuEnd
    openMenu(filled(entries, ownItems(grid)), { x: event.clientX, y: event.clientY })
  })
}
