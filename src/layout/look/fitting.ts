import { boxMargin } from './box.ts'
import { fitted } from './layout.ts'
import type { Look } from './marks.ts'
import { lookChanged, presentLook, wear } from './wear.ts'

const afterResize = 100

function placeBox(look: Look): void {
  const margin = boxMargin(look, window.innerWidth, document.documentElement.clientWidth)
  document.body.style.setProperty('--box-margin', `${margin}px`)
}

/** The frame follows the window's size. */
export function followWindowSize(): void {
  const fit = () => wear((look) => fitted(look, window.innerWidth))
  lookChanged.on(placeBox)
  placeBox(presentLook())
  window.addEventListener('resize', () => setTimeout(fit, afterResize))
}
