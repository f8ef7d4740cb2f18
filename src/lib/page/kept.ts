import { bringBackDialogs, putDialogsAside } from '../dialog/container.ts'
import { tellOutdated } from '../outdated.ts'
import { sessionClosed, sessionRenewed } from '../session/session.ts'
import type { Visit } from '../visit.ts'
import { finishTyping } from './page.ts'

/** A page with unsaved work that waits until its user has unlocked the window. */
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

/** A sign-in in another window may also unlock this one without its lock screen. */
sessionRenewed.on(() => location.hash.startsWith('#/auth/') || bringBackDialogs())

export function keepPage(page: Omit<KeptPage, 'show'>, putAside: () => KeptPage['show']): void {
  kept = { ...page, show: putAside() }
}

/** The page that waits for the window's user. If somebody else signs in, the window is reloaded without it. */
export const keptPage = () => kept

export function showKept(page: KeptPage): void {
  kept = undefined
  page.show()
  tellOutdated()
}
