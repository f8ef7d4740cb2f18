/*
 * Builds the menu for a row of the table and opens it on the gestures of `whenMenuAsked`. A screen
 * may supply its own entries; otherwise the default ones serve. Entries given as a name are
 * replaced by the grid's own items before the menu opens.
 */
import { openMenu, type PopupItem } from '../../../widgets/popup-menu.ts'
import { fullScreenItem } from '../../full-screen.ts'
import { type MenuEntry, type MenuItem, type OwnItem, selectAllItem } from '../../menu-entry.ts'
import { isEditable } from '../cells/cells.ts'
import { copy, pasteFromClipboard } from '../cells/clipboard.ts'
import type { Grid } from '../grid.ts'
import { texts } from '../texts.ts'
import { exportItem } from './export.ts'
import { whenMenuAsked } from './menu-gestures.ts'

/**
 * Made anew for each menu, since `disabled` of `paste` is worked out here: without a selected
 * corner, or if its first column can't be edited, pasting is off.
 */
const ownItems = (grid: Grid): Record<OwnItem, MenuItem> => ({
  selectAll: selectAllItem(() => grid.selection.all()),
  copy: { name: texts.copy!, icon: 'far fa-copy', shortcut: texts.ctrlC, action: () => copy(grid, false) },
  copyWithHeaders: { name: texts.copyWithHeaders!, icon: 'far fa-copy', action: () => copy(grid, true) },
  paste: {
    name: texts.paste!,
    icon: 'far fa-paste',
    shortcut: texts.ctrlV,
    disabled: !grid.ranges.corner()?.columns.slice(0, 1).some(isEditable),
    action: () => pasteFromClipboard(grid),
  },
  export: exportItem(grid),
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
    // Submenus may contain names too, so they are filled the same way. The copy leaves the
    // screen's own entry unchanged.
    return { ...item, subMenu: item.subMenu && filled(item.subMenu, own) }
  })

/** The menu of a grid without one of its own. */
const defaultMenu: MenuEntry[] = ['copy', 'copyWithHeaders', 'paste', 'separator', 'export']

/** Shows the screen's menu for a row. */
export function followRowMenu(grid: Grid): void {
  whenMenuAsked(grid, (target, at) => {
    const isTable = target.closest('.grid-table') && !target.closest('.ag-header, .ag-popup')
    // False leaves the event to the browser, so its own menu still works in headers, popups and
    // cells being edited.
    if (!isTable || grid.api.getEditingCells().length) return false
    const place = grid.ranges.placeOf(target)
    const { pressed } = grid
    // Another record is under the pointer now.
    if (place && pressed && String(grid.shownAt(place.row)?.id) !== String(pressed.id)) return true
    // A click inside the selected range keeps it, so that copying takes the whole range. Outside
    // it, the cell under the pointer becomes the only selection.
    if (place && !grid.ranges.isInside(place.row, place.column)) {
      grid.ranges.only(place)
      grid.api.setFocusedCell(place.row, place.column)
    }
    const row = place && grid.shownAt(place.row)
    const { getContextMenuItems, api } = grid.tab.tab
    // Below the last row there may be no place; the screen's function is then called with an
    // undefined `node` and must cope with that.
    const entries = getContextMenuItems?.({ node: row && { data: row }, api }) ?? defaultMenu
    openMenu(filled(entries, ownItems(grid)), at)
    return true
  })
}
