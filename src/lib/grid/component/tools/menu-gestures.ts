import type { Grid } from '../grid.ts'

export interface Point {
  x: number
  y: number
}

const longPress = 500
/** How far a finger may move and still be resting. */
const slip = 10

/**
 * Everything that asks for a menu: the right button, a long press, the menu key and Shift+F10. `open` tells
 * whether it has one for the element.
 */
export function whenMenuAsked({ host, visit }: Grid, open: (target: Element, at: Point) => boolean): void {
  /** A press or a key has opened the menu; the browser's own event for it may still follow. */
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
    // Lifting the finger would click the row, or the item that is now below it.
    if (isOpened && event.cancelable) event.preventDefault()
  })
}
