import { anyOpen } from '#lib/dialog/layer.ts'
import { untilBack } from '#lib/dialog/question.ts'
import { hasUnsaved } from '#lib/dialog/unsaved.ts'
import { openLinkFunc } from '#lib/routes.ts'

/** Forms that are to open once their page is there. Two calls may come while it loads. */
const awaited: (() => unknown)[] = []

/**
 * Goes to the form's page and opens it there. Where unsaved work would be lost by that, the form opens over it. One that
 * is asked for behind the lock screen waits for the user.
 */
export async function openAt(route: string, open: () => unknown): Promise<void> {
  await untilBack()
  if (anyOpen() || hasUnsaved()) return void open()
  awaited.push(open)
  openLinkFunc(route, {}, () => {
    for (const openNext of awaited.splice(0)) openNext()
  })
}
