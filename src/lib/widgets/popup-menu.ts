/*
 * Draws drop-down and context menus with nested submenus, and handles their mouse and keyboard
 * use. One menu is open at a time: the shared variable `close` holds the function that ends it,
 * and `openMenu` calls that before it builds the next one. Submenus are rendered together with
 * their parents and only get the class `open` later. Choosing an item without a submenu closes the
 * menu and gives the focus back before the action runs.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import '../../assets/styles/layers/popup-menu.css'
import { covers } from '../session/session.ts'
import { ownMarkup } from '../text/sanitised.ts'
import { leftWithinPage } from './within-page.ts'

/** `Extra`: further entries that an owner allows in submenus, and replaces before the menu opens. */
export interface PopupItem<Extra = never> {
  name: string
  /** Icon classes, or ready markup. */
  icon?: string
  /**
   * Not called for an item with a `subMenu`, even an empty one; a click then opens the submenu.
   */
  action?: () => unknown
  /** Makes the item a link, which can also be opened in a new window. */
  href?: string
  subMenu?: (PopupItem<Extra> | 'separator' | Extra)[]
  tooltip?: string
  /** Shown at the right; no key is bound to it. */
  shortcut?: string
  disabled?: boolean
  /** Access key; the item is disabled for a user without it. */
  access?: string
  /** A small button before the item, with an action of its own. */
  aside?: TemplateResult
}

/** An item, a line between items, or ready markup with its own link. */
export type PopupEntry = PopupItem | 'separator' | DocumentFragment

interface Point {
  x: number
  y: number
}

const edge = 4
const usable = '[role=menuitem]:not(:disabled)'

let close = () => {}

/** A button with a drop-down menu. Without a label it only shows its icon, and `title` is its name. */
export const menuButton = (
  {
    id,
    label,
    title,
    icon,
    look = 'btn-secondary',
  }: { id?: string; label?: string; title?: string; icon?: string; look?: string },
  entries: PopupEntry[] | (() => PopupEntry[]),
): TemplateResult => html`<button
  type="button"
  id=${id ?? nothing}
  class="btn ${look} dropdown-toggle"
  title=${title ?? nothing}
  aria-label=${label ? nothing : title}
  aria-haspopup="menu"
  @click=${(event: Event) => {
    event.stopPropagation()
    const button = event.currentTarget as HTMLElement
    if (button.ariaExpanded === 'true') close()
    else openMenu(typeof entries === 'function' ? entries() : entries, button)
  }}
>${icon ? html`<i class=${icon} aria-hidden="true"></i> ` : nothing}${label}</button>`

/** Shows a menu at the pointer instead of the browser's own. */
export function contextMenu(event: MouseEvent, entries: PopupEntry[]): void {
  // The browser's menu is suppressed even if `entries` is empty and nothing opens.
  event.preventDefault()
  openMenu(entries, { x: event.clientX, y: event.clientY })
}

/** Shows a menu at a point of the window or below an element. It closes by a choice, a click elsewhere or Escape. */
export function openMenu(entries: PopupEntry[], at: Point | Element): void {
  close()
  if (!entries.length) return
  const life = new AbortController()
  const { signal } = life
  // Read after the previous menu is gone, so that the focus isn't later returned to an item of a
  // removed menu.
  const focusBefore = document.activeElement
  const opener = at instanceof Element && at.matches('[aria-haspopup]') ? at : undefined
  const container = document.createElement('div')
  container.id = 'GContextMenu'
  container.className = 'popup-menus'
  const markOpen = (isOpen: boolean) => {
    document.body.classList.toggle('OpenContextMenu', isOpen)
    opener?.setAttribute('aria-expanded', String(isOpen))
  }
  // Aborting ends the listeners on the document and the window, which would outlive the container.
  // The focus isn't moved here, so a click elsewhere can place it.
  close = () => {
    life.abort()
    container.remove()
    markOpen(false)
    close = () => {}
  }
  const leave = () => {
    close()
    if (focusBefore instanceof HTMLElement && focusBefore.isConnected)
      focusBefore.focus({ preventScroll: true })
  }
  render(renderMenu(entries, leave), container)
  // The arrow keys and the first focus find items by this role, so links need it too, including
  // those in ready markup.
  for (const link of container.querySelectorAll('.popup-entry > a')) link.role = 'menuitem'
  document.body.append(container)
  markOpen(true)
  const menu = container.querySelector<HTMLElement>('.popup-menu')!
  // The menu has to be in the page by now, because a detached element has no size to measure.
  keepInWindow(menu, at instanceof Element ? below(at) : at)
  for (const entry of container.querySelectorAll<HTMLElement>('.popup-entry'))
    entry.addEventListener('pointerenter', () => openSubMenu(entry))
  container.addEventListener('keydown', (event) => onKey(event, leave))
  // A press on the opener is left to its own click handler. If it closed the menu here, the click
  // that follows would open it again.
  const closeOutside = ({ target }: Event) => {
    if (!(target instanceof Node && (container.contains(target) || opener?.contains(target)))) close()
  }
  document.addEventListener('pointerdown', closeOutside, { signal, capture: true })
  document.addEventListener('wheel', closeOutside, { signal, capture: true })
  window.addEventListener('hashchange', () => close(), { signal })
  menu.querySelector<HTMLElement>(usable)?.focus({ preventScroll: true })
}

function renderMenu(entries: PopupEntry[], leave: () => void): TemplateResult {
  // One icon is enough to reserve the icon column for all items of this level, so that their names
  // line up.
  const hasIcons = entries.some((entry) => entry !== 'separator' && 'icon' in entry && entry.icon)
  const renderEntry = (entry: PopupEntry) => {
    if (entry === 'separator') return html`<li class="popup-line" role="separator"></li>`
    // A fragment hands over its nodes when it is inserted, so it has to be built anew for each
    // opening.
    if (entry instanceof DocumentFragment)
      return html`<li class="popup-entry" role="none" @click=${leave}>${entry}</li>`
    return html`<li class="popup-entry" role="none">
      ${entry.aside} ${renderItem(entry, hasIcons, leave)} ${entry.subMenu && renderMenu(entry.subMenu, leave)}
    </li>`
  }
  return html`<ul class="popup-menu" role="menu">${entries.map(renderEntry)}</ul>`
}

function renderItem(item: PopupItem, hasIcons: boolean, leave: () => void): TemplateResult {
  const { icon = '', href, subMenu, tooltip = nothing, access } = item
  const isDisabled = item.disabled || (access !== undefined && !covers(access))
  const sign = icon.startsWith('<') ? ownMarkup(icon) : html`<i class="fa-fw ${icon}" aria-hidden="true"></i>`
  const content = html`${hasIcons ? html`<span class="popup-icon">${sign}</span>` : nothing}
    <span class="popup-name">${item.name}</span>
    ${item.shortcut ? html`<kbd>${item.shortcut}</kbd>` : nothing}
    ${subMenu ? html`<i class="fas fa-chevron-right popup-more" aria-hidden="true"></i>` : nothing}`
  const choose = ({ currentTarget }: Event) => {
    if (subMenu) return enterSubMenu((currentTarget as Element).closest('.popup-entry')!)
    // Leaving comes first, so that an action can set the focus itself without losing it again.
    leave()
    item.action?.()
  }
  // A link can't be disabled, so a disabled item with `href` becomes a button.
  if (href && !isDisabled) return html`<a href=${href} title=${tooltip} @click=${choose}>${content}</a>`
  return html`<button
    type="button"
    role="menuitem"
    title=${tooltip}
    aria-haspopup=${subMenu ? 'menu' : nothing}
    ?disabled=${isDisabled}
    @click=${choose}
  >${content}</button>`
}

function below(element: Element): Point {
  const { left, bottom } = element.getBoundingClientRect()
  return { x: left, y: bottom + 2 }
}

/**
 * With a window height of 800, a menu 300 high wanted at 700 moves up to 496. One higher than the
 * window starts at `edge`, so that its beginning stays visible.
 */
function keepInWindow(menu: HTMLElement, { x, y }: Point): void {
  const { width, height } = menu.getBoundingClientRect()
  menu.style.left = `${leftWithinPage(x, width, edge)}px`
  menu.style.top = `${Math.max(edge, Math.min(y, innerHeight - height - edge))}px`
}

/** Opens an entry's submenu, on the side with enough room, and closes the others. */
function openSubMenu(entry: HTMLElement): void {
  for (const other of entry.parentElement!.children) other.classList.toggle('open', other === entry)
  const menu = entry.querySelector<HTMLElement>(':scope > .popup-menu')
  if (!menu) return
  const { left, right, top } = entry.getBoundingClientRect()
  const { offsetWidth, offsetHeight } = menu
  // A corrected position smaller than `right` means that the right side lacks room. The left is
  // taken only if the whole width fits there: with `left` 700 and a width of 180, the submenu is
  // wanted at 520.
  const isLeft = leftWithinPage(right, offsetWidth, edge) < right && left > offsetWidth
  const wanted = isLeft ? left - offsetWidth : right
  // Positions are relative to the entry, hence `- left`.
  menu.style.left = `${leftWithinPage(wanted, offsetWidth, edge) - left}px`
  // Zero aligns the submenu with its entry. With a window height of 800, `top` 700 and a submenu
  // 200 high, it moves up by 104.
  menu.style.top = `${Math.min(0, innerHeight - top - offsetHeight - edge)}px`
}

function enterSubMenu(entry: HTMLElement): void {
  openSubMenu(entry)
  entry.querySelector<HTMLElement>(`:scope > .popup-menu ${usable}`)?.focus()
}

function onKey(event: KeyboardEvent, leave: () => void): void {
  const button = document.activeElement
  const entry = button?.closest<HTMLElement>('.popup-entry')
  if (!entry) return
  const menu = entry.parentElement!
  // The child selectors keep out the items of submenus, so the arrows stay on one level.
  const buttons = [...menu.querySelectorAll<HTMLElement>(`:scope > .popup-entry > ${usable}`)]
  const index = buttons.indexOf(button as HTMLElement)
  const moves: Record<string, () => void> = {
    // Wraps around: from the last of 5 items, (4 + 1) % 5 is 0. Upwards, `at(-1)` leads from the
    // first to the last.
    ArrowDown: () => buttons[(index + 1) % buttons.length]?.focus(),
    ArrowUp: () => buttons.at(index - 1)?.focus(),
    ArrowRight: () => enterSubMenu(entry),
    ArrowLeft: () => {
      // Finds nothing in the top menu, where this key therefore has no effect.
      const parent = menu.closest<HTMLElement>('.popup-entry')
      parent?.classList.remove('open')
      parent?.querySelector<HTMLElement>('[role=menuitem]')?.focus()
    },
    Escape: leave,
    Tab: leave,
  }
  const move = moves[event.key]
  if (!move) return
  // Keys without a move, such as Enter, keep their normal effect. Tab only closes the menu and
  // returns the focus, without moving on to the next field.
  event.preventDefault()
  event.stopPropagation()
  move()
}
