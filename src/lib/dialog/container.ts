import { closeLayer, isOpen, openLayer } from './layer.ts'

/** The two fixed places for dialog forms; the second one serves the certificate chooser. */
export type ContainerName = 'MWindow' | 'MDWindow'

interface Opened {
  element: HTMLElement
  onClosed?: () => void
}

const opened = new Map<ContainerName, Opened>()

const containerNamed = (name: ContainerName) => document.getElementById(name)!

/**
 * Shows a dialog in a container, in place of what was there. A click outside does not close it; `onEscape`
 * says what Escape does. Gives back the function that closes this dialog only, never its successor.
 */
export function openDialog(
  name: ContainerName,
  element: HTMLElement,
  options: { onClosed?: () => void; onEscape?: () => void } = {},
): () => void {
  const container = containerNamed(name)
  takeOut(name)
  container.replaceChildren(element)
  opened.set(name, { element, onClosed: options.onClosed })
  if (!isOpen(container)) openLayer(container, options.onEscape)
  dragByHeader(element)
  return () => opened.get(name)?.element === element && closeDialog(name)
}

function takeOut(name: ContainerName): void {
  const before = opened.get(name)
  opened.delete(name)
  before?.onClosed?.()
}

export function closeDialog(name: ContainerName): void {
  if (!opened.has(name)) return
  closeLayer(containerNamed(name))
  takeOut(name)
  containerNamed(name).replaceChildren()
}

export const closeDialogs = () => {
  closeDialog('MWindow')
  closeDialog('MDWindow')
}

function dragByHeader(dialog: HTMLElement): void {
  const place = { x: 0, y: 0 }
  dialog.addEventListener('pointerdown', (start) => {
    const header = start.target instanceof Element && start.target.closest('.modal-header')
    if (!header || (start.target as Element).closest('button, a, input, select')) return
    start.preventDefault()
    const from = { x: start.clientX - place.x, y: start.clientY - place.y }
    const dragging = new AbortController()
    const move = (event: PointerEvent) => {
      place.x = event.clientX - from.x
      place.y = event.clientY - from.y
      dialog.style.translate = `${place.x}px ${place.y}px`
    }
    document.addEventListener('pointermove', move, { signal: dragging.signal })
    document.addEventListener('pointerup', () => dragging.abort(), { signal: dragging.signal })
  })
}
