/*
 * Starts a server job that makes issue records from protocols and shows its progress in the dialog
 * that started it. quickFill opens the form; once that is saved, its rows make room for the
 * progress display, and the session from the answer ties the pushed messages to this run. read
 * turns each message into a job report, and only the 'finish' action carries a result.
 */
import { html } from 'lit-html'
import { progressIn } from '#lib/dialog/progress.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { type JobReport, serverJob } from '#lib/server/push/job.ts'
import { journalStatuses, Status } from '../../codes.ts'
import { measuring } from '../record.ts'

interface Progress {
  sid: string | number
  action: string
  title?: string
  /** The share done, in percent. */
  p?: number | string
}

const working = 'Обработка данных'

/**
 * A 'prepare' message with p '40' gives 40 percent, and one without p leaves the percent undefined
 * instead of turning it into NaN. An unknown action gives an empty report.
 */
function read({ action, title, p }: Progress): JobReport<true> {
  if (action === 'start') return { message: '', percent: 0 }
  if (action === 'prepare')
    return { message: title || working, percent: p === undefined ? undefined : Number(p) }
  return action === 'finish' ? { title: 'Обработка завершена', message: '', result: true } : {}
}

const follow = serverJob<Progress, true>({ command: 'formLabMagicPlace', id: ({ sid }) => sid, read })

/**
 * Codes below draft are left out of the choice; they are converted first so that the comparison is
 * numeric.
 */
const startingStatuses = {
  ...journalStatuses,
  codes: journalStatuses.codes.filter((status) => Number(status) >= Status.draft),
}

const magic = dialogForm({
  area: measuring,
  id: 'FormMagicPlace',
  title: 'Импорт СИ из протоколов',
  add: `${measuring}/replace/auto`,
  needsOk: true,
  cancel: 'Закрыть',
  view: () => html`<div class="job-progress" role="status"></div>`,
  fields: [
    field.date('dplace', 'Дата начала', { width: 6, value: field.today, required: 'checked' }),
    field.date('eplace', 'Дата окончания', { width: 6, value: field.today, required: 'checked' }),
    field.select('mid', 'Статус протокола начиная с', startingStatuses, { value: Status.draft }),
  ],
  saved: { stays: true },
})

/** Has the server make issue records from protocols; `finish` follows also when the dialog was closed before. */
export async function quickFill(finish: () => void): Promise<void> {
  const { element } = await magic.open(0, {
    onSaved({ session }) {
      // The dialog stays open after the save, so the fields and the submit button go, which keeps
      // the form from being sent again during the job.
      for (const part of element.querySelectorAll('.modal-body > .row, [type=submit]')) part.remove()
      return follow(session, {
        finish,
        show: () => progressIn(element.querySelector('.job-progress')!, working, ' %'),
      })
    },
  })
}
