import { GConf } from './config.ts'
import { Visit } from './visit.ts'

/**
 * What the user would lose by leaving. `edits`: leaving the page and closing the window ask first. `work` runs on
 * without its page, so only closing the window asks. `rest`, such as ticked rows, never asks. When the session ends,
 * pages and dialogs with edits or the rest are kept for their user.
 */
type Kind = 'edits' | 'work' | 'rest'

interface Holding {
  visit: Visit
  kind: Kind
  isThere: () => boolean
  /** The user has agreed to lose it. */
  isLetGo?: boolean
}

const holdings = new Set<Holding>()

/** Registers what a page, a dialog or a field may lose, until the visit ends. */
export function holds(visit: Visit, isThere: () => boolean, kind: Kind = 'edits'): void {
  const holding: Holding = { visit, kind, isThere }
  holdings.add(holding)
  visit.onEnd(() => holdings.delete(holding))
}

/** The same for running work, until it has ended. */
export function holdWindow(work: Promise<unknown>): void {
  const running = new Visit()
  holds(running, () => true, 'work')
  Promise.allSettled([work]).then(() => running.end())
}

const heldNow = (kind: Kind) =>
  [...holdings].filter((holding) => holding.kind === kind && !holding.isLetGo && holding.isThere())

const isHeld = (kind: Kind, within?: Visit) =>
  heldNow(kind).some(({ visit }) => !within || visit.isWithin(within))

/** Whether there are unsaved edits, anywhere or within a visit. Deployments' pages report theirs by `ConfBack`. */
export const hasEdits = (within?: Visit) => isHeld('edits', within) || (!within && Boolean(GConf.ConfBack))

/** Whether a page or a dialog is kept behind the lock screen. */
export const isWorthKeeping = (within?: Visit) => hasEdits(within) || isHeld('rest', within)

export const isWindowHeld = () => hasEdits() || isHeld('work')

export const editsNow = () => heldNow('edits')

export function letGo(edits: Holding[]): void {
  GConf.ConfBack = false
  for (const holding of edits) holding.isLetGo = true
}

/** The user has decided to stay. */
export function takeBackEdits(): void {
  for (const holding of holdings) holding.isLetGo = false
}

let isGivenUp = false

/** The window passes to another user: closing it no longer asks. */
export function giveUpWindow(): void {
  isGivenUp = true
}

globalThis.window?.addEventListener(
  'beforeunload',
  (event) => !isGivenUp && isWindowHeld() && event.preventDefault(),
)
