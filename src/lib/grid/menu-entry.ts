import type { PopupItem } from '../widgets/popup-menu.ts'

export type MenuItem = PopupItem<OwnItem>

/** An item, a line between items, or the name of one of the grid's own items. */
export type MenuEntry = MenuItem | 'separator' | OwnItem

export type OwnItem =
  'selectAll' | 'copy' | 'copyWithHeaders' | 'paste' | 'export' | 'autoSizeAll' | 'fullScreen'

/** The last items of every row's menu. */
export const menuEnd: MenuEntry[] = ['copy', 'copyWithHeaders', 'autoSizeAll', 'separator', 'fullScreen']

/** The menu of a list without items of its own. */
export const plainMenu: MenuEntry[] = [
  'copy',
  'copyWithHeaders',
  'paste',
  'autoSizeAll',
  'export',
  'separator',
  'fullScreen',
]

export const selectAllItem = (action: () => void): MenuItem => ({
  name: 'Выделить все',
  icon: 'far fa-square-check',
  action,
})
