import type { Grid } from '../grid.ts'

export interface Point {
  x: number
  y: number
}

const longPress = 500
/** The distance within which a finger counts as resting. */
const slip = 10

/** Opens a menu by right click, long press, the menu key or Shift+F10. `open` returns whether the element has one. */
export function whenMenuAsked({ host, visit }: Grid, open: (target: Element, at: Point) => boolean): void {
  /** The menu was opened by a press or a key; the browser's own event may still follow. */
  let isOpened = false
  let stopWaiting = () => {}
  let start: Point = { x: 0, y: 0 }
  const { signal } = visit

  document.addEventListener('contextmenu', (event) => isOpened && event.preventDefault(), {
    signal,
    capture: true,
  })
  document.addEventListener('pointerdown', () => (isOpened = false), { signal, capture: true })

  visit.on(host, 'contextmenu', (event) => {
    stopWaiting()
    if (isOpened || !(event.target instanceof Element)) return
    if (open(event.target, { x: event.clientX, y: event.clientY })) event.preventDefault()
  })

  visit.on(host, 'keydown', (event) => {
    const { key, shiftKey, target } = event
    if (!(key === 'ContextMenu' || (key === 'F10' && shiftKey)) || !(target instanceof Element)) return
    const { left, bottom } = target.getBoundingClientRect()
    isOpened = open(target, { x: left, y: bottom })
    if (isOpened) event.preventDefault()
  })

  const onTouchStart = ({ touches, target }: TouchEvent) => {
    stopWaiting()
    const [finger, second] = touches
    if (!finger || second || !(target instanceof Element)) return
    start = { x: finger.clientX, y: finger.clientY }
    stopWaiting = visit.after(longPress, () => {
      isOpened = open(target, start)
    })
  }
  const onTouchMove = ({ touches: [finger] }: TouchEvent) => {
    if (finger && Math.hypot(finger.clientX - start.x, finger.clientY - start.y) > slip) stopWaiting()
  }
  host.addEventListener('touchstart', onTouchStart, { signal, passive: true })
  host.addEventListener('touchmove', onTouchMove, { signal, passive: true })
  visit.on(host, 'touchcancel', () => stopWaiting())
  visit.on(host, 'touchend', (event) => {
    stopWaiting()
    // Lifting the finger would click the row, or the menu item that is under it now.
    if (isOpened && event.cancelable) event.preventDefault()
  })
}
