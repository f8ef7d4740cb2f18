import { movable } from './drag.ts'
import { closeLayer, isOpen, openLayer } from './layer.ts'

/** The two fixed places for dialog forms; the second one serves the certificate chooser. */
export type ContainerName = 'MWindow' | 'MDWindow'

interface Opened {
  element: HTMLElement
  onClosed?: () => void
  onEscape?: () => void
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
  options: Omit<Opened, 'element'> = {},
): () => void {
  const container = containerNamed(name)
  takeOut(name)
  container.replaceChildren(element)
  opened.set(name, { element, ...options })
  nameAfterHeading(container, element)
  if (!isOpen(container)) openLayer(container, () => opened.get(name)?.onEscape?.())
  movable(element, '.modal-header')
  return () => opened.get(name)?.element === element && closeDialog(name)
}

function nameAfterHeading(container: HTMLElement, element: HTMLElement): void {
  const heading = element.querySelector('.modal-title')
  if (heading) heading.id ||= `${container.id}-title`
  container.setAttribute('aria-labelledby', heading?.id ?? '')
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

/** Gives the function that closes what is open now, and nothing that came in its place. */
export function closerOfOpen(): () => void {
  const now = [...opened]
  return () => {
    for (const [name, { element }] of now) if (opened.get(name)?.element === element) closeDialog(name)
  }
}
