import { movable } from '#lib/dialog/drag.ts'

const shift = { left: -10, top: 2 }
const floating = new WeakMap<Element, AbortController>()

/** Lifts a panel off the page: it stays in sight, is moved by its header and sized at its corner. */
export function lift(panel: HTMLElement): void {
  const { left, top, width, height } = panel.getBoundingClientRect()
  const inPlace = new AbortController()
  floating.set(panel, inPlace)
  panel.classList.add('modal-panel')
  Object.assign(panel.style, {
    left: `${left + shift.left}px`,
    top: `${top + shift.top}px`,
    width: `${width}px`,
    height: `${height}px`,
  })
  const region = document.querySelector('.main-content .page-content') ?? undefined
  movable(panel, '.panel-header', { region, signal: inPlace.signal })
}

export function putBack(panel: HTMLElement): void {
  floating.get(panel)?.abort()
  panel.classList.remove('modal-panel')
  panel.removeAttribute('style')
}
