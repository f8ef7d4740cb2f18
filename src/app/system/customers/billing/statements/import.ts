import { anyOpen, layerClosed } from '#lib/dialog/layer.ts'
import { tell } from '#lib/dialog/question.ts'
import { dropZone } from '#lib/form/attachments/drop-zone.ts'
import { tellBroken } from '#lib/form/attachments/failure.ts'
import type { ListButton, ListFace } from '#lib/grid/screen.ts'
import { isNavigating, routeChange } from '#lib/routes.ts'
import { channelRestored, commands, type PushMessage } from '#lib/server/push/push.ts'
import { accepted, longWork, quietly, type Reply, RequestFailure, send } from '#lib/server/request.ts'
import { covers, isSignedIn } from '#lib/session/session.ts'
import { sanitised } from '#lib/text/sanitised.ts'
import { Visit } from '#lib/visit.ts'
import { type ImportResult, importPath, showResult } from './result.ts'

let chooseFiles = () => {}

export const importButton: ListButton = {
  id: 'importFromBank1C',
  name: 'Импорт из выписки банка',
  icon: 'fas fa-file-import',
  access: importPath,
  action: () => chooseFiles(),
}

/** The imports whose result this window hasn't got yet, and whether the server has told their end. */
const awaited = new Map<number, boolean>()

/** A small statement may be read before the answer to its upload is here. */
const endedEarly = new Set<number>()

/** Makes the list of invoices take bank statements. From now on the end of an import is shown on any page. */
export function takeStatements(list: ListFace): void {
  if (!commands.customers_invoice_importBank) followImports(list)
  for (const [id, hasEnded] of awaited) if (hasEnded) finish(id, list)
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
        const id = Number(reply.id)
        if (!endedEarly.delete(id)) awaited.set(id, false)
      },
      refused: () => tellBroken(),
      failed: tellFailure,
    },
    // Not the page's visit: leaving the page must not cut off a statement on its way.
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

function followImports(list: ListFace): void {
  commands.customers_invoice_importBank = async ({
    data,
  }: PushMessage & { data?: { status: string; id: number } }) => {
    if (data?.status !== 'finish') return
    const id = Number(data.id)
    if (!awaited.has(id)) endedEarly.add(id)
    await finish(id, list)
  }
  // The end may have come behind the lock screen. An import that still runs has no payments to show.
  channelRestored.on(async () => {
    for (const [id, hasEnded] of awaited) {
      const result = await quietly(readResult(id))
      const isThere = result && (hasEnded || Object.values(result).some((payments) => payments?.length))
      if (isThere && awaited.delete(id)) await show(id, result, list)
    }
  })
}

/** A result that doesn't come is asked for again: with the next connection, or when the invoices are opened. */
async function finish(id: number, list: ListFace): Promise<void> {
  awaited.set(id, true)
  const result = await readResult(id)
  if (awaited.delete(id)) await show(id, result, list)
}

async function show(id: number, result: ImportResult, list: ListFace): Promise<void> {
  list.reload()
  while (anyOpen() || isNavigating() || !isSignedIn()) await screenChange()
  const { visit } = await showResult(id, result, list.reload)
  // The lock screen has closed it, and nobody has seen it to the end.
  visit.onEnd(() => isSignedIn() || awaited.set(id, true))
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
