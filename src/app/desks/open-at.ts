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
 * Goes to the form's page and opens the form there. Where that would lose unsaved work, the form opens over the
 * current page. Behind the lock screen it waits for the user.
 */
export async function openAt(route: string, open: () => unknown): Promise<void> {
  await untilBack()
  if (!anyOpen() && !hasEdits()) openLinkFunc(route)
  await pageShown()
  await untilBack()
  open()
}
