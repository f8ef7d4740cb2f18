/*
 * Turns the server's reply about a report into a download. A reply with a file is saved at once;
 * one with just an id is followed as a job until a file name arrives; one with neither does
 * nothing.
 */
import { progressNotice } from '#lib/dialog/notice.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { serverJob } from '#lib/server/push/job.ts'
import type { Reply } from '#lib/server/request.ts'

const followJob = serverJob<{ title?: string; mess?: string; error?: unknown; file?: string }, string>({
  command: 'MaintenanceReport_',
  // Empty strings become undefined. A file without a message or an error gets the text that it is
  // ready.
  read: ({ title, mess, error, file }) => ({
    title: title || undefined,
    message: mess || (file && !error ? 'Документ готов. Сейчас будет загрузка' : undefined),
    failed: Boolean(error),
    result: file || undefined,
  }),
})

const save = (file: string, name: string) =>
  download(withQuery('maintenance/reports/download', { file }), { name })

/** The server has the file at once, or starts a job that ends with it. */
export function deliver({ id, file, name }: Reply, report: string): void {
  if (file) save(String(file), String(name || 'Отчет'))
  else if (id)
    followJob(id, {
      show: () => progressNotice('Идет подготовка документа', { doneIcon: 'fas fa-download' }),
      // The job passes on just the file, so the name is built from the report's title.
      finish: (ready) => save(ready, `Отчет ${report}`),
    })
}
