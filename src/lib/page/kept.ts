import { bringBackDialogs, putDialogsAside } from '../dialog/container.ts'
import { tellOutdated } from '../outdated.ts'
import { sessionClosed, sessionRenewed } from '../session/session.ts'
import type { Visit } from '../visit.ts'
import { finishTyping } from './page.ts'

/** A page with unsaved work, taken off the screen until its user has unlocked it. */
interface KeptPage {
  address: string
  visit: Visit
  show: () => void
}

let kept: KeptPage | undefined

sessionClosed.on(() => {
  finishTyping()
  putDialogsAside()
})

/** After a sign-in in another window this one may need no lock screen: its dialogs come back at once. */
sessionRenewed.on(() => location.hash.startsWith('#/auth/') || bringBackDialogs())

export function keepPage(page: Omit<KeptPage, 'show'>, putAside: () => KeptPage['show']): void {
  kept = { ...page, show: putAside() }
}

/** The page that waits for the window's user; somebody else's sign-in starts the window anew, without it. */
export const keptPage = () => kept

export function showKept(page: KeptPage): void {
  kept = undefined
  page.show()
  tellOutdated()
}
