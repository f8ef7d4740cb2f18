/*
 * Turns chosen journal rows into files to download. The two reports share one path: a dialog of
 * radio buttons picks the variant, then the answer and the row ids go to the server, whose reply
 * names the file by a token. Drafts take a longer way: a POST starts a server job, the job's
 * messages move a progress notice, and the file is fetched once the job has finished.
 */
import { progressNotice } from '#lib/dialog/notice.ts'
import { askFields } from '#lib/form/ask.ts'
import { radios } from '#lib/form/fields/inputs.ts'
import { download, downloadDocument, withQuery } from '#lib/server/files/download.ts'
import { serverJob } from '#lib/server/push/job.ts'
import { longWork, post } from '#lib/server/request.ts'
import { protocols } from '../../record.ts'
import type { JournalRow } from '../row.ts'

const idsOf = (rows: JournalRow[]) => rows.map(({ id }) => id)

interface Report {
  title: string
  /** Labels by the value of `tp`; the first one is preset. */
  kinds: Record<string, string>
  /**
   * The last part of the path below `protocols`; the same path serves to make the document and to
   * fetch it.
   */
  action: string
  /** The reply's field that holds the file's token. */
  token: string
}

async function report({ title, kinds, action, token }: Report, rows: JournalRow[]): Promise<void> {
  // Object.entries puts integer-like keys first in ascending order, so among 1, 2 and 3 the preset
  // is 1 however they are written. Text keys keep their written order, which makes `foreman` the
  // preset of the grouped report.
  const choices = Object.entries(kinds).map(([value, label]) => ({ value, label }))
  const fields = [radios('tp', '', choices, { value: choices[0]?.value })]
  const answer = await askFields({ title, fields, yes: 'Скачать' })
  const path = `${protocols}/${action}`
  // Without an answer nothing is requested.
  if (answer)
    await downloadDocument({
      path,
      data: { id: idsOf(rows), tp: answer.tp },
      token,
      from: path,
      as: 'download',
    })
}

export const groupedReport = (rows: JournalRow[]) =>
  report(
    {
      title: 'Группировка:',
      kinds: {
        foreman: 'Производитель работ',
        address: 'Адрес',
        owner: 'Владелец',
        cid: 'Спец.организация',
        sip: 'Специалист',
      },
      action: 'reports',
      token: 'file',
    },
    rows,
  )

export const actEntries = (rows: JournalRow[]) =>
  report(
    {
      title: 'Тип нарушений:',
      kinds: { 1: 'Заметки', 2: 'Недопустимые нарушения', 3: 'Выявленные дефекты' },
      action: 'zmt',
      token: 'id',
    },
    rows,
  )

interface DraftsMessage {
  id: string
  title?: string
  mess?: string
  mod?: 'start' | 'preparing' | 'finish' | 'error'
  progress?: number
}

const followDrafts = serverJob<DraftsMessage, true>({
  command: 'LabProtDrafts',
  id: ({ id }) => id,
  // `result` is true for `finish` alone. For other messages `false || undefined` gives undefined,
  // so a failed job carries `failed` but no result.
  read: ({ title, mess, mod, progress }) => ({
    title,
    message: mess,
    percent: progress,
    failed: mod === 'error',
    result: mod === 'finish' || undefined,
  }),
})

export async function technicalRecords(rows: JournalRow[]): Promise<void> {
  const path = `${protocols}/draft`
  const { task } = await post<{ task?: string }>(path, { action: 'get', items: idsOf(rows) }, longWork)
  await followDrafts(task, {
    show() {
      const notice = progressNotice('Подготовка тех.записей', { doneIcon: 'fas fa-download' })
      notice.element.id = `draft-${task}`
      notice.percent(0)
      return notice
    },
    async finish(_, notice) {
      // The notice is closed here only when the download reports no success; otherwise this step
      // leaves it as it is.
      if (!(await download(withQuery(path, { action: 'download', id: task })))) notice?.close()
    },
  })
}
