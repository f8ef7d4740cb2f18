import { movable } from './drag.ts'
import { closeLayer, isCovered, isOpen, openLayer, raiseLayer } from './layer.ts'
import { bringBackQuestions, isUserAway, putQuestionsAside } from './question.ts'

/** The fixed places: for dialog forms, for a second one above (the certificate chooser), for questions with fields. */
export type ContainerName = 'MWindow' | 'MDWindow' | 'QWindow'

interface Opened {
  element: HTMLElement
  onClosed?: () => void
  onEscape?: () => void
  /** Whether it waits while another dialog or the lock screen takes its place, and comes back after that. */
  waits?: (next?: HTMLElement) => boolean
  /** Holds nothing of a user's work, so that it may stand over the lock screen. */
  forAll?: boolean
  /** False leaves the focus where it is. */
  focus?: boolean
  focusBefore?: HTMLElement
  scrollBefore?: number
  /** Takes its container back below the dialogs over which it has come. */
  lower?: () => void
}

/** The dialogs of each container; the last one is on screen. */
const opened: Record<ContainerName, Opened[]> = { MWindow: [], MDWindow: [], QWindow: [] }
const names = Object.keys(opened) as ContainerName[]

const containerNamed = (name: ContainerName) => document.getElementById(name)!

/** The dialog whose turn it is. Those of a user who is away wait for him. */
const topOf = (name: ContainerName) => opened[name].findLast(({ forAll }) => forAll || !isUserAway())

/**
 * Shows a dialog in a container, in place of what was there. A click outside does not close it; `onEscape`
 * says what Escape does. Gives back the function that closes this dialog only, never its successor.
 */
export function openDialog(
  name: ContainerName,
  element: HTMLElement,
  options: Omit<Opened, 'element' | 'focusBefore' | 'scrollBefore' | 'lower'> = {},
): () => void {
  const dialog: Opened = { element, ...options }
  // A question or a call's notice may have the focus when another dialog takes its place.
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

/** Goes on in an open dialog, also where it waits below others of its container. Tells whether it was still there. */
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

/** A question may wait below a call's form, which asks one of its own. A form itself may come below what is on top. */
const isOpenerOnTop = (name: ContainerName) =>
  names
    .slice(0, names.indexOf(name))
    .map(containerNamed)
    .some((opener) => isOpen(opener) && !isCovered(opener))

/** Puts the last dialog of a container on screen; without one the container goes. */
function show(name: ContainerName): void {
  const container = containerNamed(name)
  const dialog = topOf(name)
  if (!dialog) {
    closeLayer(container)
    container.replaceChildren()
    return
  }
  // What opens a new one may be a notice, which would keep the keys.
  const takesFocus = dialog.focusBefore ? container.contains(document.activeElement) : dialog.focus !== false
  container.replaceChildren(dialog.element)
  nameAfterHeading(container, dialog.element)
  if (!isOpen(container)) openLayer(container, () => topOf(name)?.onEscape?.(), dialog.focus)
  else if (takesFocus) container.focus({ preventScroll: true })
  // The container would keep the place to which the dialog before was scrolled.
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
  // What has come after it stays on top.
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

/** Gives the function that closes what is open now, and nothing that came in its place. */
export function closerOfOpen(): () => void {
  const now = names.map((name) => [name, topOf(name)] as const)
  return () => {
    for (const [name, dialog] of now) close(name, dialog)
  }
}

/** Takes the dialogs off the screen while it is locked. Those that wait come back with `bringBackDialogs`. */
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
