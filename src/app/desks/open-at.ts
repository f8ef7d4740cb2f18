import { anyOpen } from '#lib/dialog/layer.ts'
import { untilBack } from '#lib/dialog/question.ts'
import { isNavigating, openLinkFunc, routeChange } from '#lib/routes.ts'
import { hasEdits } from '#lib/unsaved.ts'
import { Visit } from '#lib/visit.ts'

async function pageShown(): Promise<void> {
  const waiting = new Visit()
  while (isNavigating()) await new Promise<void>((goOn) => routeChange.shown.on(() => goOn(), waiting))
  waiting.end()
}

/**
 * Goes to the form's page and opens it there, or on the page to which the user has gone meanwhile. Where unsaved work
 * would be lost by that, the form opens over it. One that is asked for behind the lock screen waits for the user.
 */
export async function openAt(route: string, open: () => unknown): Promise<void> {
  await untilBack()
  if (!anyOpen() && !hasEdits()) openLinkFunc(route)
  await pageShown()
  await untilBack()
  open()
}
