/*
 * Starts the import of a checked workbook as a server job, follows it to its end and tells the
 * user the outcome. runImport hands the promised job id to follow, and read turns the job's
 * messages into progress text, a failure or a final result, which goes on to tellEnd.
 */
import type { ProgressView } from '#lib/dialog/notice.ts'
import { ask, tell } from '#lib/dialog/question.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { type JobReport, serverJob } from '#lib/server/push/job.ts'
import { longWork, post } from '#lib/server/request.ts'
import type { Check } from './rules/check.ts'
import { importPath } from './upload.ts'

interface ImportMessage {
  id?: number | string
  status?: 'processing' | 'finish' | 'warning' | 'error' | 'danger'
  /** The row that is being processed. */
  count?: number | string
  title?: string
  mess?: string
}

/** The highest row of each running job: counts may arrive out of order. */
const processCount = new Map<string, number>()

function read(message: ImportMessage): JobReport<ImportMessage> {
  const { id, status = '', count, mess } = message
  const job = String(id)
  if (status === 'processing' && count !== undefined) {
    // A count not above the highest one seen gives an empty report: after row 12, a late 9 or a
    // second 12 changes nothing.
    if (Number(count) <= (processCount.get(job) ?? 0)) return {}
    processCount.set(job, Number(count))
    return { message: `Обработка строки ${count}` }
  }
  if (!['finish', 'warning', 'danger', 'error'].includes(status)) return { message: mess }
  // An ended job gives up its entry, so the map holds running jobs only.
  processCount.delete(job)
  return status === 'error' ? { failed: true, message: mess } : { result: message }
}

const follow = serverJob<ImportMessage, ImportMessage>({
  command: 'lab_request_import',
  id: ({ id }) => id,
  read,
})

/** Imports a checked workbook, also after the page is left. True when the request has new lifts, or may have. */
export async function runImport({ rid }: Check, request: number, progress: ProgressView): Promise<boolean> {
  const options = { as: 'multipart', ...longWork, isChange: true } as const
  const started = post(`${importPath}/go`, { rid, nr: request }, options)
  const job = started.then(({ ok, statusID }) => (ok && statusID) || '')
  // The progress closes on failure too; a rejection then goes on to the caller, past tellEnd.
  const end = await follow(job, { show: () => progress }).finally(progress.close)
  // Not awaited, so the caller can leave the page while the dialog is still open.
  if (end) tellEnd(end)
  return end !== undefined
}

/**
 * Only danger gets as far as the question with the report: read makes a failure of error, and
 * finish and warning return early.
 */
async function tellEnd({ id, status, title, mess }: ImportMessage): Promise<void> {
  if (status === 'finish') return void tell('success', 'Готово')
  const problem = title || 'Есть проблемы'
  if (status === 'warning') return void tell('warning', problem, mess)
  const answer = await ask({
    icon: 'warning',
    title: problem,
    text: mess,
    outside: false,
    buttons: [
      { id: 'report', label: 'Скачать отчет', icon: 'fas fa-download' },
      { id: 'close', label: 'Закрыть' },
    ],
  })
  if (answer?.button === 'report')
    download(withQuery(`${importPath}/errors`, { id }), { name: 'Ошибки.xlsx' })
}
