/*
 * Switches a table between full screen and its normal place. The host's "fullscreen" class is the
 * only state, and the menu item reads it to offer the opposite step.
 */
import type { MenuItem } from './menu-entry.ts'

const height = 700

function enlarge(host: HTMLElement): void {
  Object.assign(host.style, { position: 'fixed', inset: '0', width: '100%', height: '100%', zIndex: '10' })
  host.classList.add('fullscreen')
  document.body.classList.add('fullscreenTable')
}

export function reduce(host: HTMLElement): void {
  // The height returns to 700 pixels, whatever it was before.
  Object.assign(host.style, { position: '', inset: '', zIndex: '', width: '100%', height: `${height}px` })
  host.classList.remove('fullscreen')
  document.body.classList.remove('fullscreenTable')
}

export const fullScreenItem = (host: HTMLElement): MenuItem =>
  host.classList.contains('fullscreen')
    ? { name: 'Уменьшить таблицу', icon: 'fas fa-compress', action: () => reduce(host) }
    : { name: 'Во весь экран ', icon: 'fas fa-expand', action: () => enlarge(host) }
