import { anyOpen } from '#lib/dialog/layer.ts'
import { untilBack } from '#lib/dialog/question.ts'
import { isNavigating, openLinkFunc, routeChange } from '#lib/routes.ts'
import { hasEdits, holds } from '#lib/unsaved.ts'
import { Visit } from '#lib/visit.ts'

async function pageShown(waiting: Visit): Promise<void> {
  while (isNavigating()) await new Promise<void>((goOn) => routeChange.shown.on(() => goOn(), waiting))
}

/**
 * Goes to the form's page and opens it there, or on the page to which the user has gone meanwhile. Where unsaved work
 * would be lost by that, the form opens over it. One that is asked for behind the lock screen waits for the user.
 */
export async function openAt(route: string, open: () => unknown): Promise<void> {
  const waiting = new Visit()
  holds(waiting, () => true, 'work')
  await untilBack()
  if (!anyOpen() && !hasEdits()) openLinkFunc(route)
  await pageShown(waiting)
  await untilBack()
  waiting.end()
  open()
}
