const toggles = '[data-bs-toggle="dropdown"], [data-toggle="dropdown"]'
const edge = 8
const hoverDelay = 300

/** The menu that is open because the pointer rests on it. */
let hovered: HTMLElement | undefined

const menuOf = (toggle: Element) => toggle.parentElement?.querySelector<HTMLElement>('.dropdown-menu')
const openMenu = () => document.querySelector<HTMLElement>('.dropdown-menu.show')
const toggleOf = (menu: Element) => menu.parentElement?.querySelector<HTMLElement>(toggles)

function show(menu: HTMLElement, on: boolean): void {
  menu.classList.toggle('show', on)
  toggleOf(menu)?.setAttribute('aria-expanded', String(on))
  menu.style.translate = ''
  if (!on) return
  const { left, right } = menu.getBoundingClientRect()
  const beyond = Math.max(0, right + edge - window.innerWidth) || Math.min(0, left - edge)
  menu.style.translate = `${-beyond}px`
}

function onClick(event: MouseEvent): void {
  if (!(event.target instanceof Element)) return
  const open = openMenu()
  if (open?.contains(event.target) && event.target.closest('form')) return
  // The list of a select in the menu is not within the menu's element.
  if (open?.querySelector('select') && event.target.closest('[role=option]')) return
  const toggle = event.target.closest(toggles)
  const menu = toggle && menuOf(toggle)
  const wasHovered = menu === hovered
  hovered = undefined
  if (open) show(open, false)
  if (!menu) return
  event.preventDefault()
  if (menu !== open || wasHovered) show(menu, true)
}

/** Moves the focus to the menu's button, where it returns after a dialog that the entry has opened. */
function focusToggle({ target }: MouseEvent): void {
  const menu = target instanceof Element && target.closest('.dropdown-item')?.closest('.dropdown-menu.show')
  if (menu && !target.closest('form')) toggleOf(menu)?.focus({ preventScroll: true })
}

/** A `pointerenter` listener for a `.dropdown`. Its menu stays open while the mouse is there, or after a click. */
export function opensOnHover({ currentTarget: dropdown, pointerType }: PointerEvent): void {
  if (pointerType !== 'mouse' || !(dropdown instanceof HTMLElement)) return
  const menu = dropdown.querySelector<HTMLElement>('.dropdown-menu')
  if (!menu) return
  const opening = setTimeout(() => {
    if (openMenu()) return
    hovered = menu
    show(menu, true)
  }, hoverDelay)
  const close = () => hovered === menu && !dropdown.matches(':hover') && show(menu, false)
  const cancel = () => clearTimeout(opening)
  dropdown.onpointerdown = cancel
  dropdown.onpointerleave = () => {
    cancel()
    // There is a gap between the button and the menu.
    setTimeout(close, hoverDelay)
  }
}

/** Arrows walk through the entries of the open menu, Escape closes it. */
function onKey(event: KeyboardEvent): void {
  const open = openMenu()
  const isTyping = event.target instanceof Element && event.target.closest('form')
  if (!open || isTyping) return
  if (event.key === 'Escape') {
    show(open, false)
    toggleOf(open)?.focus()
    event.preventDefault()
  }
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
  if (!step) return
  const entries = [...open.querySelectorAll<HTMLElement>('.dropdown-item:not(:disabled)')]
  const at = entries.indexOf(document.activeElement as HTMLElement)
  entries.at((at + (at < 0 && step < 0 ? 0 : step)) % entries.length)?.focus()
  event.preventDefault()
}

/** Handles all drop-down menus in Bootstrap's markup. Clicks into a form inside don't close them. */
export function followDropdowns(): void {
  document.addEventListener('click', focusToggle, { capture: true })
  document.addEventListener('click', onClick)
  document.addEventListener('keydown', onKey)
}
