import { anyOpen } from '#lib/dialog/layer.ts'
import { untilBack } from '#lib/dialog/question.ts'
import { hasUnsaved } from '#lib/dialog/unsaved.ts'
import { isNavigating, openLinkFunc, routeChange } from '#lib/routes.ts'
import { Visit } from '#lib/visit.ts'

async function pageShown(waiting: Visit): Promise<void> {
  while (isNavigating()) await new Promise<void>((goOn) => routeChange.shown.on(() => goOn(), waiting))
}

/**
 * Goes to the form's page and opens it there, or on the page to which the user has gone meanwhile. Where unsaved work
 * would be lost by that, the form opens over it. One that is asked for behind the lock screen waits for the user, and
 * holds the window: if somebody else signs in there, he is asked before it goes.
 */
export async function openAt(route: string, open: () => unknown): Promise<void> {
  const waiting = new Visit()
  waiting.on(window, 'beforeunload', (event) => event.preventDefault())
  await untilBack()
  if (!anyOpen() && !hasUnsaved()) openLinkFunc(route)
  await pageShown(waiting)
  await untilBack()
  waiting.end()
  open()
}
