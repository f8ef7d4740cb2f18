import { GConf } from './config.ts'
import { Visit } from './visit.ts'

/**
 * What leaving would cost the user. Edits hold the page and the window. Running work goes on without its page, so it
 * holds the window alone. The rest holds neither, such as ticked rows. While the screen is locked, edits and the rest
 * wait for him with their page or dialog.
 */
type Degree = 'edits' | 'work' | 'rest'

interface Holding {
  visit: Visit
  degree: Degree
  isThere: () => boolean
  /** The user has agreed to lose it. */
  isLetGo?: boolean
}

const holdings = new Set<Holding>()

/** Tells of what a page, a dialog or a field has to lose; it counts as long as the visit lasts. */
export function holds(visit: Visit, isThere: () => boolean, degree: Degree = 'edits'): void {
  const holding: Holding = { visit, degree, isThere }
  holdings.add(holding)
  visit.onEnd(() => holdings.delete(holding))
}

/** The same for running work, until it has ended. */
export function holdWindow(work: Promise<unknown>): void {
  const running = new Visit()
  holds(running, () => true, 'work')
  Promise.allSettled([work]).then(() => running.end())
}

const heldNow = (degree: Degree) =>
  [...holdings].filter((holding) => holding.degree === degree && !holding.isLetGo && holding.isThere())

const isHeld = (degree: Degree, within?: Visit) =>
  heldNow(degree).some(({ visit }) => !within || visit.isWithin(within))

/** Whether there are edits, in all that is open or in one visit. Deployments tell of theirs by `ConfBack`. */
export const hasEdits = (within?: Visit) => isHeld('edits', within) || (!within && Boolean(GConf.ConfBack))

/** Whether all that is open, or one visit, waits behind the lock screen. */
export const isWorthKeeping = (within?: Visit) => hasEdits(within) || isHeld('rest', within)

export const isWindowHeld = () => hasEdits() || isHeld('work')

export const editsNow = () => heldNow('edits')

export function letGo(edits: Holding[]): void {
  GConf.ConfBack = false
  for (const holding of edits) holding.isLetGo = true
}

/** The user stays after all. */
export function takeBackEdits(): void {
  for (const holding of holdings) holding.isLetGo = false
}

let isGivenUp = false

/** The window passes to another user, and nothing holds it any more. */
export function giveUpWindow(): void {
  isGivenUp = true
}

globalThis.window?.addEventListener(
  'beforeunload',
  (event) => !isGivenUp && isWindowHeld() && event.preventDefault(),
)
