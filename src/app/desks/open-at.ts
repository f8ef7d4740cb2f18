import { anyOpen } from '#lib/dialog/layer.ts'
import { untilBack } from '#lib/dialog/question.ts'
import { hasUnsaved } from '#lib/dialog/unsaved.ts'
import { openLinkFunc } from '#lib/routes.ts'

/**
 * Goes to the form's page and opens it there. Where unsaved work would be lost by that, the form opens over it. One that
 * is asked for behind the lock screen waits for the user.
 */
export async function openAt(route: string, open: () => unknown): Promise<void> {
  await untilBack()
  if (anyOpen() || hasUnsaved()) open()
  else openLinkFunc(route, {}, open)
}
