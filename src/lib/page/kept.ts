import { GConf } from '../config.ts'
import { bringBackDialogs, forgetDialogs, putDialogsAside } from '../dialog/container.ts'
import { session, sessionClosed, sessionRenewed } from '../session/session.ts'
import type { Visit } from '../visit.ts'

/** A page with unsaved edits, off the screen while that is locked. */
interface KeptPage {
  address: string
  visit: Visit
  show: () => void
}

let owner = 0
let kept: KeptPage | undefined

sessionClosed.on(() => {
  owner = session.token.uid
  putDialogsAside()
})

/** A sign-in in another window may spare this one the lock screen. */
sessionRenewed.on(() => {
  if (!location.hash.startsWith('#/auth/')) bringBackDialogs()
})

window.addEventListener('beforeunload', (event) => kept && session.token.uid && event.preventDefault())

export function keepPage(page: KeptPage): void {
  kept = page
  GConf.ConfBack = false
}

/** The page that waits for the user who is signed in. What somebody else has left open goes for good. */
export function keptPage(): KeptPage | undefined {
  if (owner && owner !== session.token.uid) {
    forgetDialogs()
    kept?.visit.end()
    kept = undefined
  }
  owner = 0
  return kept
}

export function showKept(page: KeptPage): void {
  kept = undefined
  page.show()
  GConf.ConfBack = true
}
