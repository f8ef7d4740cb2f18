import { GConf } from '../config.ts'
import { bringBackDialogs, hasChangedDialog, putDialogsAside } from '../dialog/container.ts'
import { hasUnsentField } from '../dialog/unsaved.ts'
import { sessionClosed, sessionRenewed } from '../session/session.ts'
import { signal } from '../signal.ts'
import type { Visit } from '../visit.ts'
import { finishTyping } from './page.ts'

/** A page with unsaved edits, taken off the screen until its user has unlocked it. */
interface KeptPage {
  address: string
  visit: Visit
  show: () => void
}

let kept: KeptPage | undefined
let wasEdited = false
let hasFilledDialog = false
let isWanted = false
/** What is merely wanted doesn't hold the window: whoever signs in next is not asked about it. */
let holdsWork = false

sessionClosed.on(() => {
  finishTyping()
  hasFilledDialog ||= hasChangedDialog()
  putDialogsAside()
})

/** After a sign-in in another window this one may need no lock screen: its dialogs come back at once. */
sessionRenewed.on(() => {
  if (location.hash.startsWith('#/auth/')) return
  forgetLock()
  bringBackDialogs()
})

window.addEventListener('beforeunload', (event) => kept && holdsWork && event.preventDefault())

/** A filled dialog may save into the page below it, so that page waits with it. */
const isUnsaved = () => Boolean(GConf.ConfBack) || hasUnsentField() || hasFilledDialog

export const isWorthKeeping = () => isUnsaved() || isWanted

/** A page that has waited is on screen again. */
export const returned = signal()

/** For what takes a while to put together, and is no edit: the page waits with it, but can be left without a question. */
export function keepWhile(isWorthIt: () => boolean, visit: Visit): void {
  sessionClosed.on(() => {
    isWanted ||= isWorthIt()
  }, visit)
}

export function keepPage(page: Omit<KeptPage, 'show'>, putAside: () => KeptPage['show']): void {
  holdsWork = isUnsaved()
  kept = { ...page, show: putAside() }
  wasEdited = Boolean(GConf.ConfBack)
  forgetLock()
  // Set again meanwhile, it is the word of the page that waits: a late reply has saved it, or changed it.
  GConf.ConfBack = undefined
}

function forgetLock(): void {
  hasFilledDialog = false
  isWanted = false
}

/** The page that waits for the window's user; somebody else's sign-in starts the window anew, without it. */
export const keptPage = () => kept

export function showKept(page: KeptPage): void {
  kept = undefined
  forgetLock()
  page.show()
  GConf.ConfBack ??= wasEdited
  returned.tell()
}
