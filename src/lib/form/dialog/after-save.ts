/*
 * Runs once the server has accepted a dialog's form. It marks the edits as saved, hands the reply
 * to the lists, then closes the dialog, keeps it or opens another, and decides last where to go.
 */
import { anyOpen } from '../../dialog/layer.ts'
import { currentVisit } from '../../routes.ts'
import type { Reply } from '../../server/request.ts'
import type { AfterSave } from './definition.ts'
import type { AnyDialog } from './dialog.ts'
import { anotherBox } from './look.ts'

function updateLists({ rows, reload, row }: AfterSave<object>, reply: Reply): void {
  if (reply.rows) rows?.().take(reply.rows)
  reload?.().reload()
  if (reply.id) row?.().fetchRow(reply.id)
}

/** What a dialog does once its record is saved; `reopen` opens it for another new record. */
export function followSave(dialog: AnyDialog, reply: Reply, reopen: (ticked: boolean) => void): void {
  const { form, opening } = dialog
  const { saved = {}, more } = form
  // A settled form no longer expects input, so it need not wait below the dialog that `reopen`
  // opens.
  dialog.settle()
  updateLists(saved, reply)
  // Read before anything below closes the dialog, which would end its visit.
  const wasClosed = !dialog.visit.alive
  // Another dialog is open by now, and the user may be typing there.
  const wasCovered = !opening.page && !dialog.element.isConnected
  const wantsAnother = !wasClosed && more !== undefined && dialog.isNew && dialog.isTicked(anotherBox(more))
  if (wantsAnother) {
    if (more.clears) more.clears(dialog)
    else if (more.after === 0) reopen(Boolean(more.staysTicked))
    else {
      dialog.close()
      // Uses the page's visit, as the dialog's own has just ended. A dialog opened during the
      // pause wins.
      currentVisit().after(more.after ?? 500, () => anyOpen() || reopen(Boolean(more.staysTicked)))
    }
  } else if (!saved.stays) dialog.close()
  saved.after?.(reply, dialog)
  if (opening.onSaved) return void opening.onSaved(reply)
  const address = wantsAnother || wasClosed || wasCovered ? undefined : saved.goes?.(reply, dialog)
  if (typeof address === 'string') location.hash = address
}
