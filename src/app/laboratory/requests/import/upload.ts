import { html, type TemplateResult } from 'lit-html'
import { tell, untilBack } from '#lib/dialog/question.ts'
import type { DropZone } from '#lib/form/attachments/drop-zone.ts'
import { isRecord } from '#lib/form/values.ts'
import { type Reply, RequestFailure } from '#lib/server/request.ts'
import { importPage, requestsPath } from '../request.ts'
import type { Workbook } from './rules/workbook.ts'

export const importPath = `${requestsPath}/import`
export const uploadPath = `${importPath}/upload`

interface Outcomes {
  taken(workbook: Workbook): void
  lost?(file: File): void
}

const isWorkbook = (reply: Reply): reply is Reply & Workbook =>
  Number(reply.rid) > 0 && (isRecord(reply.list) || Array.isArray(reply.list))

const megabytes = 30

const tellBroken = (reason?: TemplateResult) =>
  tell('error', 'Что-то сломалось!', html`Возможно не корректный файл${reason}`)

/** Sends a workbook for a request to the server, which reads it. */
export const workbookUpload = (request: number, { taken, lost }: Outcomes): DropZone => ({
  path: uploadPath,
  fields: () => ({ cid: request }),
  megabytes,
  refused(file) {
    lost?.(file)
    tellBroken(html`<br />Размер файла не должен превышать ${megabytes} МБ`)
  },
  done(reply) {
    if (!isWorkbook(reply)) throw new RequestFailure(200, JSON.stringify(reply), reply)
    taken(reply)
  },
  failed(failure, file) {
    if (!(failure instanceof RequestFailure)) throw failure
    lost?.(file)
    const { reply, text, status } = failure
    if (!reply) tellBroken()
    else if (reply.error || status === 403) tell('error', reply.title || 'Ошибка', reply.mess)
    else tell('error', 'Ошибка на сервере!', text)
  },
})

let IportRequests: { request: number; workbook: Workbook } | undefined

/** Opens the import with a workbook that is already uploaded. Behind the lock screen it waits for the user. */
export async function handOver(request: number, workbook: Workbook): Promise<void> {
  IportRequests = { request, workbook }
  await untilBack()
  location.hash = importPage(request)
}

/** The workbook that was handed over for this request; it is given only once. */
export function takeOver(request: number): Workbook | undefined {
  const handed = IportRequests
  IportRequests = undefined
  return handed?.request === request ? handed.workbook : undefined
}
