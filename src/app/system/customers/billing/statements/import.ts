import { anyOpen, layerClosed } from '#lib/dialog/layer.ts'
import { tell } from '#lib/dialog/question.ts'
import { dropZone } from '#lib/form/attachments/drop-zone.ts'
import { tellBroken } from '#lib/form/attachments/failure.ts'
import type { ListButton, ListFace } from '#lib/grid/screen.ts'
import { isNavigating, routeChange } from '#lib/routes.ts'
import { commands, type PushMessage } from '#lib/server/push/push.ts'
import { accepted, longWork, type Reply, RequestFailure, send } from '#lib/server/request.ts'
import { covers, isSignedIn } from '#lib/session/session.ts'
import { sanitised } from '#lib/text/sanitised.ts'
import { Visit } from '#lib/visit.ts'
import { type ImportResult, importPath, showResult } from './result.ts'

interface ImportMessage extends PushMessage {
  data?: { status: string; id: number }
}

let chooseFiles = () => {}

export const importButton: ListButton = {
  id: 'importFromBank1C',
  name: 'Импорт из выписки банка',
  icon: 'fas fa-file-import',
  access: importPath,
  action: () => chooseFiles(),
}

/** Makes the list of invoices take bank statements. From now on the end of an import is shown on any page. */
export function takeStatements(list: ListFace): void {
  commands.customers_invoice_importBank ??= ({ data }: ImportMessage) =>
    data?.status === 'finish' ? finish(Number(data.id), list) : undefined
  if (!covers(importPath)) return
  chooseFiles = dropZone(
    document.getElementById(list.id)!,
    {
      path: importPath,
      multiple: true,
      megabytes: 30,
      hint: 'Для импорта выписки из 1С перенесите сюда файл',
      draw() {},
      done(reply) {
        if (!reply.id) throw new RequestFailure(200, JSON.stringify(reply), reply)
      },
      refused: () => tellBroken(),
      failed: tellFailure,
    },
    // Not the page's visit, so that leaving the page doesn't cancel the upload.
    new Visit(),
  ).choose
}

function tellFailure(failure: unknown): unknown {
  if (!(failure instanceof RequestFailure) || !failure.reply) return tellBroken(failure)
  const { error, title, mess } = failure.reply
  return error
    ? tell('error', title || 'Ошибка', sanitised(mess))
    : tell('error', 'Ошибка на сервере!', failure.text)
}

async function finish(id: number, list: ListFace): Promise<void> {
  const result = await readResult(id)
  list.reload()
  while (anyOpen() || isNavigating() || !isSignedIn()) await screenChange()
  await showResult(id, result, list.reload)
}

/** Here `error` is the list of unmatched payments; only any other `error` is a refusal. */
async function readResult(id: number): Promise<ImportResult> {
  const reply = await send<ImportResult & Reply>(importPath, { id, action: 'result' }, longWork)
  if (!Array.isArray(reply?.error)) accepted(reply)
  return reply
}

/** Resolves in a task after the change, so that a dialog that follows another one is open by then. */
function screenChange(): Promise<void> {
  const watch = new Visit()
  return new Promise((resolve) => {
    const changed = () => {
      watch.end()
      setTimeout(resolve)
    }
    layerClosed.on(changed, watch)
    routeChange.shown.on(changed, watch)
  })
}
