/*
 * Has documents made on the server in one of two ways and delivers the result under a single
 * progress notice. With `inone` the whole list goes out as one job, whose progress is followed by
 * its session. Otherwise the documents are requested one after another, their tokens are
 * collected, and a last request packs them into an archive. Failures that end the work are thrown
 * to `underNotice`, which closes the notice and passes them on.
 */
import type { Progress } from '#lib/dialog/notice.ts'
import { tell } from '#lib/dialog/question.ts'
import { withQuery } from '#lib/server/files/download.ts'
import { serverJob } from '#lib/server/push/job.ts'
import { get, isSessionEnd, longWork, post, RequestFailure } from '#lib/server/request.ts'
import { protocols } from '../record.ts'
import { deliver, underNotice } from './delivery.ts'
import { documentRequest, documentsOf, type Printable } from './documents.ts'
import type { PrintOptions } from './options.ts'

type Documents = ReturnType<typeof documentsOf>

/** Has the server make the documents, and downloads them, also after the page is left. */
export function generate(chosen: Printable[], options: PrintOptions): Promise<void> {
  const documents = documentsOf(chosen, options.ffile)
  return underNotice(`Формирование ${options.ffile === 'prot' ? 'протоколов' : 'актов'}`, (notice) => {
    showCount(notice, 0, chosen.length)
    return (options.inone ? inOneJob : stepByStep)(documents, options, notice)
  })
}

/**
 * Counts protocols, not documents: a sheet with two acts adds 2.
 */
const showCount = (notice: Progress, done: number, total: number) =>
  notice.message(`Готово ${done} из ${total}.`)

interface PrintStatus {
  sid: string
  text?: string
  proc?: number | string
  error?: unknown
  /** The name of the result. */
  finish?: string
}

const followJob = serverJob<PrintStatus, string>({
  command: 'LabProtPrintStatus',
  id: ({ sid }) => sid,
  // The percentage may come as text and is capped at 100. An error that isn't text is replaced by
  // a general message, and an empty `finish` counts as no result yet.
  read: ({ text, proc, error, finish }) => ({
    message: text,
    percent: proc === undefined ? undefined : Math.min(Number(proc), 100),
    problem: error ? (typeof error === 'string' ? error : 'Не удалось сформировать документы') : undefined,
    result: finish || undefined,
  }),
})

async function inOneJob(documents: Documents, options: PrintOptions, notice: Progress): Promise<void> {
  const path = `${protocols}/download_g`
  const { ftype: type, ffile: file, fone: one, email, duplex, format_a5, for_etp, double } = options
  // The list is flat, so pairs survive only as neighbours: [[1, 3], [2]] is sent as 1, 3, 2.
  // `toEmail` is not sent; the dialog fills `email` only when mailing was chosen.
  const fields = {
    list: documents.flat(),
    type,
    file,
    action: 'run',
    email,
    one,
    duplex,
    format_a5,
    for_etp,
    double,
  }
  const { session } = await post<{ session?: string }>(path, fields, longWork)
  // Stands in for the notice's own `fail` while the job is followed, so that a problem is also
  // told in a message besides the notice.
  function fail(problem: string) {
    notice.fail(problem)
    tell('error', 'Error', problem)
  }
  await followJob(session, {
    show: () => ({ ...notice, fail }),
    finish: (name) => deliver(notice, withQuery(path, { download: session }), { name }),
  })
}

const downloadPath = `${protocols}/download`

async function stepByStep(documents: Documents, options: PrintOptions, notice: Progress): Promise<void> {
  const total = documents.flat().length
  const files: string[] = []
  let made = 0
  for (const [place, ids] of documents.entries()) {
    const file = await genFile(ids, options)
    if (file) files.push(file)
    if (file) made += ids.length
    showCount(notice, made, total)
    // The bar measures documents tried, the text protocols made. If the first of [[1, 3], [2]]
    // fails, the bar still reaches 100 while the text says 1 of 3.
    notice.percent(((place + 1) * 100) / documents.length)
  }
  // Nothing was made, so there is nothing to pack; a partial result goes on and is reported after
  // the download.
  if (!made) throw failure('Ошибка формирования', 'Не удалось сформировать документы')

  notice.title('Сжатие документов')
  notice.message('Скоро начнется загрузка: почти готово')
  const { fone: one, double, toEmail, email } = options
  const { zip } = await post<{ zip?: string }>(
    downloadPath,
    {
      compress: true,
      one,
      files,
      double,
      ...(toEmail && { email }),
    },
    longWork,
  )
  if (!zip) throw failure('Ошибка', 'Файл почему-то не получился')

  const name = options.ffile === 'prot' ? 'протоколы.zip' : 'акты.zip'
  const isSaved = await deliver(notice, downloadPath, { name, data: { download: true, zip } })
  // A failed download has been told already, so the warning about missing documents comes only
  // with an archive that was saved.
  if (isSaved && made < total)
    tell('warning', 'В архиве не все документы', `Не удалось сформировать ${total - made} из ${total}`)
}

/** The token of one document; nothing when the server could not make it. */
async function genFile(ids: Documents[number], options: PrintOptions): Promise<string | undefined> {
  try {
    return (await get<{ file?: string }>(downloadPath, documentRequest(ids, options), longWork))?.file
  } catch (failure) {
    // The end of the session would fail the remaining requests too, so it stops the whole run.
    // Another failure costs just this document, and the loop goes on.
    if (isSessionEnd(failure)) throw failure
    return undefined
  }
}

const failure = (title: string, mess: string) => new RequestFailure(200, '', { title, mess })
