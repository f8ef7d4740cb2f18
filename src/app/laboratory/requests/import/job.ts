import { sessionVisit } from '#lib/data/session-data.ts'
import type { ProgressView } from '#lib/dialog/notice.ts'
import { ask, tell, untilBack } from '#lib/dialog/question.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { type JobReport, serverJob } from '#lib/server/push/job.ts'
import { longWork, post } from '#lib/server/request.ts'
import { sessionClosed } from '#lib/session/session.ts'
import { Visit } from '#lib/visit.ts'
import type { Check } from './rules/check.ts'
import { importPath } from './upload.ts'

interface ImportMessage {
  /** The job's id. */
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
    if (Number(count) <= (processCount.get(job) ?? 0)) return {}
    processCount.set(job, Number(count))
    return { message: `Обработка строки ${count}` }
  }
  if (!['finish', 'warning', 'danger', 'error'].includes(status)) return { message: mess }
  processCount.delete(job)
  return status === 'error' ? { failed: true, message: mess } : { result: message }
}

const follow = serverJob<ImportMessage, ImportMessage>({
  command: 'lab_request_import',
  id: ({ id }) => id,
  read,
})

interface Follower {
  /** Gives what shows the progress. */
  started(): ProgressView
  /** The user has heard that the job may have ended while the screen was locked. */
  missed(): void
}

/** Imports a checked workbook, and goes on when the page is left. True when the request has got lifts, or may have. */
export async function runImport(
  { rid }: Check,
  request: number,
  { started, missed }: Follower,
): Promise<boolean> {
  const running = new Visit()
  const signIn = sessionVisit()
  const options = { as: 'multipart', ...longWork, isChange: true } as const
  const sending = post(`${importPath}/go`, { rid, nr: request }, options)
  const job = sending.then(({ ok, statusID }) => (ok && statusID ? String(statusID) : ''))
  let progress: ProgressView | undefined
  const tellMissed = async () => {
    await untilBack()
    if (!running.alive) return
    running.end()
    const title = 'Импорт мог закончиться, пока экран был заблокирован'
    await tellRejected(await job, title, 'Проверьте лифты заявки.')
    missed()
  }
  const show = () => {
    // No messages come while the screen is locked, and the answer itself may have come then.
    if (signIn.alive) sessionClosed.on(tellMissed, running)
    else tellMissed()
    progress = started()
    return progress
  }
  const end = await follow(job, { show }).finally(() => {
    running.end()
    progress?.close()
  })
  if (end) tellEnd(end)
  return end !== undefined
}

function tellEnd({ id, status, title, mess }: ImportMessage): void {
  const problem = title || 'Есть проблемы'
  if (status === 'finish') tell('success', 'Готово')
  else if (status === 'warning') tell('warning', problem, mess)
  else tellRejected(id, problem, mess)
}

/** Offers the report on the rows that were not taken. */
async function tellRejected(id: ImportMessage['id'], title: string, text?: string): Promise<void> {
  const answer = await ask({
    icon: 'warning',
    title,
    text,
    outside: false,
    buttons: [
      { id: 'report', label: 'Скачать отчет', icon: 'fas fa-download' },
      { id: 'close', label: 'Закрыть' },
    ],
  })
  if (answer?.button === 'report')
    download(withQuery(`${importPath}/errors`, { id }), { name: 'Ошибки.xlsx' })
}
