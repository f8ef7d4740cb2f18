import { signal } from '../signal.ts'

/**
 * Modal layers: the dialog containers, and the questions above them. Notices stay usable meanwhile, so that a call
 * can be answered while a form is open.
 */
interface Layer {
  element: HTMLElement
  onEscape?: () => void
  focusBefore?: Element | null
  /** The element in it that had the focus last. */
  focusLast?: HTMLElement
  takesFocus: boolean
}

const layers: Layer[] = []
const firstLevel = 1055

const focusable =
  'a[href], button:not([disabled]), input:not([disabled]):not([type=hidden]), select:not([disabled]), textarea:not([disabled]), [tabindex]:not([tabindex="-1"])'

const visible = (elements: NodeListOf<HTMLElement>) => [...elements].filter((one) => one.checkVisibility())

/** The last focused element. While it is disabled or covered during a wait, the browser moves the focus to the body. */
let lastFocused: WeakRef<Element> | undefined

const focused = () =>
  document.activeElement === document.body ? lastFocused?.deref() : document.activeElement

export const isOpen = (element: Element) => layers.some((layer) => layer.element === element)

export const anyOpen = () => layers.length > 0

/** Whether another layer lies over an open one. */
export const isCovered = (element: Element) => isOpen(element) && layers.at(-1)?.element !== element

export const layerClosed = signal()

export function openLayer(element: HTMLElement, onEscape?: () => void, takesFocus = true): void {
  if (isOpen(element)) closeLayer(element)
  layers.push({ element, onEscape, focusBefore: focused(), takesFocus })
  pile()
  element.classList.add('show')
  element.setAttribute('aria-modal', 'true')
  document.body.classList.add('modal-open')
  if (!element.hasAttribute('tabindex')) element.tabIndex = -1
  if (takesFocus) element.focus({ preventScroll: true })
}

/** Numbers the layers from the bottom, without gaps. */
function pile(): void {
  for (const [place, layer] of layers.entries())
    layer.element.style.zIndex = String(firstLevel + (place + 1) * 10)
}

/** Puts an open layer over those that cover it. Returns a function that puts it back. */
export function raiseLayer(element: HTMLElement): () => void {
  const place = layers.findIndex((layer) => layer.element === element)
  const raised = layers.splice(place, 1)
  const cover = layers[place]
  layers.push(...raised)
  pile()
  return () => {
    const isThere = [cover, ...raised].every((layer) => layer && layers.includes(layer))
    if (!isThere) return
    layers.splice(layers.indexOf(raised[0]!), 1)
    layers.splice(layers.indexOf(cover!), 0, ...raised)
    pile()
  }
}

export function closeLayer(element: HTMLElement): void {
  const place = layers.findIndex((layer) => layer.element === element)
  if (place < 0) return
  const [layer] = layers.splice(place, 1)
  const cover = layers[place]
  // The layer above must not return the focus to the one that has closed.
  if (cover && element.contains(cover.focusBefore ?? null)) cover.focusBefore = layer?.focusBefore
  element.classList.remove('show')
  element.removeAttribute('aria-modal')
  if (!layers.length) document.body.classList.remove('modal-open')
  if (isWithin(element, document.activeElement)) giveFocusBack(layer?.focusBefore)
  layerClosed.tell()
}

/** Returns the focus to the opener, if that is in the top layer, or else to the top layer itself. */
function giveFocusBack(opener?: Element | null): void {
  const top = layers.at(-1)
  const places = top?.takesFocus
    ? [opener, top.focusLast, top.element].filter((one) => top.element.contains(one ?? null))
    : [opener]
  const place = places.find((one) => one?.isConnected)
  if (place instanceof HTMLElement) place.focus({ preventScroll: true })
}

/** When a focused control is removed or disabled, the focus moves to the body. It still belongs to the layer. */
const isWithin = (element: Element, target: EventTarget | null) =>
  target === document.body || (target instanceof Node && element.contains(target))

/** Keeps Tab inside the top layer, and passes Escape to it. */
function onKey(event: KeyboardEvent): void {
  const top = layers.at(-1)
  if (!top || event.defaultPrevented) return
  const isInside = isWithin(top.element, event.target)
  if (!isInside && top.takesFocus) return
  if (event.key === 'Escape' && !event.repeat) top.onEscape?.()
  if (event.key !== 'Tab') return
  const stops = visible(top.element.querySelectorAll<HTMLElement>(focusable))
  const edge = event.shiftKey ? stops[0] : stops.at(-1)
  if (isInside && event.target !== edge && event.target !== top.element && event.target !== document.body)
    return
  event.preventDefault()
  ;(event.shiftKey ? stops.at(-1) : stops[0])?.focus()
}

/**
 * Keeps the focus in the top layer. Whatever wanted it below, in another layer or on the page, gets it once nothing
 * covers it. Notices and menus lie above all layers.
 */
function holdFocus({ target }: FocusEvent): boolean {
  const top = layers.at(-1)
  if (!top?.takesFocus || !(target instanceof Element)) return false
  const place = layers.findIndex(({ element }) => element.contains(target))
  const cover = place < 0 && !target.closest('.shell') ? undefined : layers[place + 1]
  if (!cover) return false
  cover.focusBefore = target
  top.focusLast?.focus({ preventScroll: true })
  // That element may be disabled by now.
  if (!isWithin(top.element, document.activeElement)) top.element.focus({ preventScroll: true })
  return true
}

function rememberFocus(event: Event): void {
  if (event instanceof FocusEvent && holdFocus(event)) return
  const { type, target } = event
  const layer = layers.findLast(({ element }) => target instanceof Node && element.contains(target))
  if (layer && type === 'focusin' && target instanceof HTMLElement) layer.focusLast = target
  lastFocused = type === 'focusin' && target instanceof Element ? new WeakRef(target) : undefined
}

if (typeof document !== 'undefined') {
  document.addEventListener('keydown', onKey)
  document.addEventListener('focusin', rememberFocus)
  // A click beside the controls removes the focus on purpose.
  document.addEventListener('pointerdown', rememberFocus)
}
