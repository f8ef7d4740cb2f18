import { html, nothing, type TemplateResult } from 'lit-html'
import type { Row } from '../../server/request.ts'
import { covers } from '../../session/session.ts'
import { menuButton, type PopupItem } from '../../widgets/popup-menu.ts'
import type { MenuEntry, OwnItem } from '../menu-entry.ts'
import type { ListFace } from './face.ts'

/** An item of a toolbar or a menu. Its action gets the list. */
export interface ListItem<R extends Row = Row> extends Omit<PopupItem, 'action' | 'subMenu'> {
  action?(list: ListFace<R>): void
  subMenu?: (ListItem<R> | 'separator' | false | undefined)[]
}

/** `false` and `undefined` are left out, so that `row && {…}` reads as a condition. */
export type ListEntry<R extends Row = Row> = ListItem<R> | 'separator' | OwnItem | false | undefined

/**
 * A button of the toolbar, or a drop-down menu if it has a `subMenu`. With an icon only its `label` is shown as text,
 * not its name.
 */
export interface ListButton<R extends Row = Row> extends ListItem<R> {
  /** The id of its element. */
  id?: string
  label?: string
  className?: string
  /** On a phone only its icon is shown. */
  isCompact?: boolean
  look?: 'white' | 'success' | 'outline-success' | 'primary' | 'info' | 'warning' | 'danger'
  /** Before the common tools (the default), after them, or at the right end. */
  place?: 'first' | 'last' | 'right'
  /** Makes it a switch that is on or off. */
  pressed?: boolean
}

const bound = <R extends Row>(item: ListItem<R>, list: ListFace<R>): PopupItem => ({
  ...item,
  action: () => item.action?.(list),
  subMenu: item.subMenu?.flatMap((entry) =>
    entry ? [entry === 'separator' ? entry : bound(entry, list)] : [],
  ),
})

export const menuEntries = <R extends Row>(entries: ListEntry<R>[], list: ListFace<R>): MenuEntry[] =>
  entries.flatMap((entry) => (entry ? [typeof entry === 'string' ? entry : bound(entry, list)] : []))

/** Voice control finds a button by its visible text. */
const spokenName = (name: string, label = '') =>
  name.toLowerCase().includes(label.toLowerCase()) ? name : `${name}, ${label}`

export function renderButton<R extends Row>(button: ListButton<R>, list: ListFace<R>): TemplateResult {
  const { name, icon, href, access, disabled, pressed, tooltip = name } = button
  const { label = icon && !button.subMenu ? undefined : name } = button
  const look = `btn-sm btn-${button.look ?? 'white'} ${button.className ?? ''}`
  const { subMenu } = bound(button, list)
  if (subMenu) return menuButton({ id: button.id, label, title: tooltip, icon, look }, subMenu)
  const sign = icon && html`<i class=${icon} aria-hidden="true"></i>`
  const text = label && html`<span class=${button.isCompact ? 'hidden-xs' : nothing}> ${label}</span>`
  const content = html`${sign || nothing}${text || nothing}`
  const isDisabled = disabled || !covers(access)
  // A double click on a button that destroys something must not confirm its question.
  const act = ({ detail }: MouseEvent) => (detail > 1 && button.look === 'danger') || button.action?.(list)
  if (href && !isDisabled)
    return html`<a class="btn ${look}" href=${href} title=${tooltip} aria-label=${spokenName(name, label)}>${content}</a>`
  return html`<button
    type="button"
    id=${button.id ?? nothing}
    class="btn ${look}"
    title=${tooltip}
    aria-label=${spokenName(name, label)}
    aria-pressed=${pressed ?? nothing}
    gac=${access ?? nothing}
    ?disabled=${isDisabled}
    @click=${act}
  >${content}</button>`
}
