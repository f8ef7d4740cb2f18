import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { drawIn } from '../look.ts'

/** How often a request holds a comment, which may have several lines. */
function timesIn(comments: string, comment: string): number {
  const apart = (text: string) => `\n${text.replaceAll('\r\n', '\n').replaceAll('\n', '\n\n')}\n`
  return apart(comments).split(apart(comment)).length - 1
}

/** The comment that was sent last, and how often the request held it before. */
const sent = new WeakMap<Dialog<object>, { comment: string; held: number }>()

/**
 * The server adds every comment that it gets. So one that has arrived, although the answer was lost, isn't sent again
 * with the rest of the form.
 */
export function dropArrived(dialog: Dialog<object>, comments: string): void {
  const comment = dialog.text('comments').trim()
  if (!comment) return
  const held = timesIn(comments, comment)
  const last = sent.get(dialog)
  sent.set(dialog, { comment, held })
  if (last?.comment !== comment || held <= last.held) return
  dialog.set('comments', '')
  drawIn(dialog, 'oldComment', comments)
}
