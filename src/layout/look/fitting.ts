/*
 * Refits the look and the margin of the boxed page when the window's size changes.
 */
import { applyLook, lookChanged, presentLook } from './apply.ts'
import { boxMargin } from './box.ts'
import { fitted } from './layout.ts'
import type { Look } from './marks.ts'

const afterResize = 100

function placeBox(look: Look): void {
  // The full window width decides whether there is a margin; the width without the scroll bar sets
  // its size.
  const margin = boxMargin(look, window.innerWidth, document.documentElement.clientWidth)
  document.body.style.setProperty('--box-margin', `${margin}px`)
}

/** The frame follows the window's size. */
export function followWindowSize(): void {
  const fit = () => applyLook((look) => fitted(look, window.innerWidth))
  lookChanged.on(placeBox)
  placeBox(presentLook())
  window.addEventListener('resize', () => setTimeout(fit, afterResize))
}
