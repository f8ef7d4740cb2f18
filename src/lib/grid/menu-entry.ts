import type { TemplateResult } from 'lit-html'

export interface MenuItem {
  name: string
  /** Icon classes, or ready markup. */
  icon?: string
  action?: () => void
  subMenu?: MenuEntry[]
  tooltip?: string
  /** Shown at the right; no key is bound to it. */
  shortcut?: string
  disabled?: boolean
  /** A small button before the entry, with an action of its own. */
  aside?: TemplateResult
}

/** An item, a line between items, or one of the grid's own items. */
export type MenuEntry = MenuItem | 'separator' | OwnItem

export type OwnItem = 'selectAll' | 'copy' | 'copyWithHeaders' | 'autoSizeAll' | 'fullScreen'

/** What every row's menu ends with. */
export const menuEnd: MenuEntry[] = ['copy', 'copyWithHeaders', 'autoSizeAll', 'separator', 'fullScreen']

export const selectAllItem = (action: () => void): MenuItem => ({
  name: 'Выделить все',
  icon: 'far fa-square-check',
  action,
})
