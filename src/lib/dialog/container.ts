import { movable } from './drag.ts'
import { closeLayer, isCovered, isOpen, openLayer, raiseLayer } from './layer.ts'
import { bringBackQuestions, isUserAway, putQuestionsAside } from './question.ts'

/** The fixed places: for dialog forms, for a second one above (the certificate chooser), for questions with fields. */
export type ContainerName = 'MWindow' | 'MDWindow' | 'QWindow'

interface Opened {
  element: HTMLElement
  onClosed?: () => void
  onEscape?: () => void
  /** Whether the dialog waits and comes back when another dialog or the lock screen takes its place. */
  waits?: (next?: HTMLElement) => boolean
  /** Contains no user's work, so it may be shown on the lock screen. */
  forAll?: boolean
  /** False leaves the focus where it is. */
  focus?: boolean
  focusBefore?: HTMLElement
  scrollBefore?: number
  /** Puts its container back below the dialogs that it was raised over. */
  lower?: () => void
}

/** The dialogs of each container; the last one is on screen. */
const opened: Record<ContainerName, Opened[]> = { MWindow: [], MDWindow: [], QWindow: [] }
const names = Object.keys(opened) as ContainerName[]

const containerNamed = (name: ContainerName) => document.getElementById(name)!

/** The dialog to show. While the user is away, only those for everybody are. */
const topOf = (name: ContainerName) => opened[name].findLast(({ forAll }) => forAll || !isUserAway())

/**
 * Shows a dialog in a container, in place of the one before. A click outside doesn't close it; `onEscape` handles
 * Escape. Returns a function that closes this dialog and no later one.
 */
export function openDialog(
  name: ContainerName,
  element: HTMLElement,
  options: Omit<Opened, 'element' | 'focusBefore' | 'scrollBefore' | 'lower'> = {},
): () => void {
  const dialog: Opened = { element, ...options }
  // The focus may be in a question or a call's notice when another dialog takes this one's place.
  element.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLElement) dialog.focusBefore = target
  })
  const before = opened[name].at(-1)
  if (before?.waits?.(element)) rememberScroll(name, before)
  else if (before) takeOut(name, before)
  opened[name].push(dialog)
  const container = containerNamed(name)
  if (isCovered(container) && isOpenerOnTop(name)) dialog.lower = raiseLayer(container)
  show(name)
  movable(element, '.modal-header')
  return () => close(name, dialog)
}

/** Brings an open dialog back to the front of its container; false when it is no longer open. */
export function returnTo(element: HTMLElement): boolean {
  const name = names.find((name) => opened[name].some((one) => one.element === element))
  const last = name && opened[name].at(-1)
  if (!last) return false
  if (last.element === element) last.focusBefore?.focus({ preventScroll: true })
  else {
    if (last.waits?.(element)) rememberScroll(name, last)
    else takeOut(name, last)
    opened[name].sort((one, other) => Number(one.element === element) - Number(other.element === element))
    show(name)
  }
  return true
}

/**
 * A form over a waiting question may ask one of its own, which must then come on top. Otherwise a question stays
 * where it is.
 */
const isOpenerOnTop = (name: ContainerName) =>
  names
    .slice(0, names.indexOf(name))
    .map(containerNamed)
    .some((opener) => isOpen(opener) && !isCovered(opener))

/** Shows the last dialog of a container, or closes the container when there is none. */
function show(name: ContainerName): void {
  const container = containerNamed(name)
  const dialog = topOf(name)
  if (!dialog) {
    closeLayer(container)
    container.replaceChildren()
    return
  }
  // The new dialog may have been opened from a notice, which would keep the focus.
  const takesFocus = dialog.focusBefore ? container.contains(document.activeElement) : dialog.focus !== false
  container.replaceChildren(dialog.element)
  nameAfterHeading(container, dialog.element)
  if (!isOpen(container)) openLayer(container, () => topOf(name)?.onEscape?.(), dialog.focus)
  else if (takesFocus) container.focus({ preventScroll: true })
  // Otherwise the container would stay scrolled as the dialog before was.
  container.scrollTop = dialog.scrollBefore ?? 0
  dialog.focusBefore?.focus({ preventScroll: true })
}

function nameAfterHeading(container: HTMLElement, element: HTMLElement): void {
  const heading = element.querySelector('.modal-title, .question-title')
  if (heading) heading.id ||= `${container.id}-title`
  container.setAttribute('aria-labelledby', heading?.id ?? '')
}

function rememberScroll(name: ContainerName, dialog: Opened): void {
  if (dialog.element.isConnected) dialog.scrollBefore = containerNamed(name).scrollTop
}

function takeOut(name: ContainerName, dialog: Opened): void {
  const next = opened[name][opened[name].indexOf(dialog) + 1]
  opened[name] = opened[name].filter((one) => one !== dialog)
  // Whatever was raised after it stays on top.
  if (next) next.lower ??= dialog.lower
  else dialog.lower?.()
  dialog.onClosed?.()
}

function close(name: ContainerName, dialog: Opened | undefined): void {
  if (!dialog || !opened[name].includes(dialog)) return
  const wasOnScreen = dialog.element.isConnected
  takeOut(name, dialog)
  if (wasOnScreen) show(name)
}

export const closeDialog = (name: ContainerName) => close(name, topOf(name))

export const closeDialogs = () => names.forEach(closeDialog)

/** Returns a function that closes the dialogs open now, and none that open later. */
export function closerOfOpen(): () => void {
  const now = names.map((name) => [name, topOf(name)] as const)
  return () => {
    for (const [name, dialog] of now) close(name, dialog)
  }
}

/** Removes the dialogs from the locked screen. `bringBackDialogs` shows those again that wait. */
export function putDialogsAside(): void {
  putQuestionsAside()
  for (const name of names) {
    for (const dialog of opened[name])
      if (dialog.waits?.()) rememberScroll(name, dialog)
      else takeOut(name, dialog)
    closeLayer(containerNamed(name))
    containerNamed(name).replaceChildren()
  }
}

export function bringBackDialogs(): void {
  bringBackQuestions()
  for (const name of names) if (opened[name].length && !isOpen(containerNamed(name))) show(name)
}
