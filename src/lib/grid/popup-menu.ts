/*
 * Shows pop-up menus with nested submenus, one menu at a time. `openMenu` renders all levels at
 * once, places the first within the window and focuses a button, so that the arrow keys have a
 * place to start. Submenus open later by a class on their entry. The module variable `close` holds
 * what ends the present menu; `leave` calls it and also gives the focus back.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import '../../assets/styles/grid-menu.css'
import { sanitised } from '../text/sanitised.ts'
import type { MenuItem } from './menu-entry.ts'

export type PopupEntry = MenuItem | 'separator'

interface Point {
  x: number
  y: number
}

const edge = 4

let close = () => {}

const icon = (look = '') =>
  look.startsWith('<') ? sanitised(look) : html`<i class="fa-fw ${look}" aria-hidden="true"></i>`

const entries = (items: PopupEntry[], choose: (item: MenuItem) => void): TemplateResult => html`
  <ul class="popup-menu" role="menu">
    ${items.map((item) =>
      item === 'separator'
        ? html`<li class="popup-line" role="separator"></li>`
        : html`<li class="popup-entry" role="none">
          ${item.aside ?? nothing}
          <button
            type="button"
            role="menuitem"
            title=${item.tooltip ?? nothing}
            aria-haspopup=${item.subMenu ? 'menu' : nothing}
            ?disabled=${item.disabled}
            @click=${() => choose(item)}
          >
            <span class="popup-icon">${icon(item.icon)}</span>
            <span class="popup-name">${item.name}</span>
            ${item.shortcut ? html`<kbd>${item.shortcut}</kbd>` : nothing}
            ${item.subMenu ? html`<i class="fas fa-chevron-right popup-more" aria-hidden="true"></i>` : nothing}
          </button>
          ${item.subMenu ? entries(item.subMenu.filter(isPlain), choose) : nothing}
        </li>`,
    )}
  </ul>`

/**
 * Drops the names of the grid's own items, such as `copy`, and the `false` and `undefined` of
 * conditional entries from submenus.
 */
const isPlain = (item: unknown): item is PopupEntry => typeof item === 'object' || item === 'separator'

/** Shows a menu at a point of the window, or below an element. It closes by a choice, a click elsewhere or Escape. */
export function openMenu(items: PopupEntry[], at: Point | Element): void {
  close()
  if (!items.length) return
  const life = new AbortController()
  const { signal } = life
  const focusBefore = document.activeElement
  const place = document.createElement('div')
  place.className = 'popup-menus'
  // Aborting removes the listeners on document and window; those within the menu go with its
  // element. A second call does nothing.
  close = () => {
    life.abort()
    place.remove()
    close = () => {}
  }
  const choose = (item: MenuItem) => {
    if (item.subMenu) return
    // The menu closes and returns the focus before the action runs. Afterwards it would close a
    // menu, or take the focus from a dialog, that the action has opened.
    leave()
    item.action?.()
  }
  const leave = () => {
    close()
    if (focusBefore instanceof HTMLElement && focusBefore.isConnected)
      focusBefore.focus({ preventScroll: true })
  }
  render(entries(items, choose), place)
  document.body.append(place)
  const menu = place.querySelector<HTMLElement>('.popup-menu')!
  // Measuring needs the menu in the document: a detached element has size 0.
  keepInWindow(menu, at instanceof Element ? below(at) : at)
  for (const entry of place.querySelectorAll<HTMLElement>('.popup-entry'))
    entry.addEventListener('pointerenter', () => openSubMenu(entry))
  place.addEventListener('keydown', (event) => onKey(event, leave))
  const outside = ({ target }: Event) => target instanceof Node && place.contains(target)
  // Capturing notices a click even where the page stops its propagation. `close` instead of
  // `leave` lets the focus go to what was clicked.
  document.addEventListener('pointerdown', (event) => outside(event) || close(), { signal, capture: true })
  document.addEventListener('wheel', (event) => outside(event) || close(), { signal, capture: true })
  window.addEventListener('hashchange', () => close(), { signal })
  menu.querySelector<HTMLElement>('button:enabled')?.focus({ preventScroll: true })
}

function below(element: Element): Point {
  const { left, bottom } = element.getBoundingClientRect()
  return { x: left, y: bottom + 2 }
}

/**
 * In a window 1100 wide, a menu 200 wide at x = 1000 moves to 896. A menu larger than the window
 * starts at `edge`, so its beginning stays visible.
 */
function keepInWindow(menu: HTMLElement, { x, y }: Point): void {
  const { width, height } = menu.getBoundingClientRect()
  menu.style.left = `${Math.max(edge, Math.min(x, innerWidth - width - edge))}px`
  menu.style.top = `${Math.max(edge, Math.min(y, innerHeight - height - edge))}px`
}

/** Opens an entry's submenu, to the side that has room, and closes those beside it. */
function openSubMenu(entry: HTMLElement): void {
  for (const other of entry.parentElement!.children) other.classList.toggle('open', other === entry)
  const menu = entry.querySelector<HTMLElement>(':scope > .popup-menu')
  if (!menu) return
  const { left, right, top } = entry.getBoundingClientRect()
  const { offsetWidth, offsetHeight } = menu
  const isLeft = right + offsetWidth > innerWidth && left > offsetWidth
  menu.style.left = isLeft ? `${-offsetWidth}px` : '100%'
  // For an entry at 700 in a window 800 high, a submenu 200 high moves up by 104; with enough room
  // it stays level with the entry.
  menu.style.top = `${Math.min(0, innerHeight - top - offsetHeight - edge)}px`
}

function onKey(event: KeyboardEvent, leave: () => void): void {
  const button = document.activeElement
  const entry = button?.closest<HTMLElement>('.popup-entry')
  if (!entry) return
  const menu = entry.parentElement!
  const buttons = [...menu.querySelectorAll<HTMLElement>(':scope > .popup-entry > [role=menuitem]:enabled')]
  const index = buttons.indexOf(button as HTMLElement)
  const moves: Record<string, () => void> = {
    // Both directions wrap: after the last of three buttons (2 + 1) % 3 gives 0, and before the
    // first `at(-1)` gives the last.
    ArrowDown: () => buttons[(index + 1) % buttons.length]?.focus(),
    ArrowUp: () => buttons.at(index - 1)?.focus(),
    ArrowRight: () => {
      openSubMenu(entry)
      entry.querySelector<HTMLElement>('.popup-menu button:enabled')?.focus()
    },
    ArrowLeft: () => {
      const parent = menu.closest<HTMLElement>('.popup-entry')
      parent?.classList.remove('open')
      parent?.querySelector<HTMLElement>('[role=menuitem]')?.focus()
    },
    Escape: leave,
    Tab: leave,
  }
  const move = moves[event.key]
  // Other keys, such as Enter, keep their normal effect on the focused button.
  if (!move) return
  event.preventDefault()
  event.stopPropagation()
  move()
}
