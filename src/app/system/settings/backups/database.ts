/*
 * Offers a menu for downloading the database and for restoring it from a chosen file or from a
 * copy kept on the server. Both restores ask for consent, go through the same oneRestore guard and
 * reload the page after success. Downloads, uploads and the fetching of the list mark the menu
 * button as busy, while a restore from a server copy blocks its dialog instead.
 */
import { html } from 'lit-html'
import { blockUI } from '#lib/dialog/overlay.ts'
import { ask, confirmed, tell } from '#lib/dialog/question.ts'
import { fileChooser } from '#lib/form/attachments/picking.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { panel } from '#lib/page/panel.ts'
import { download } from '#lib/server/files/download.ts'
import { uploadFile } from '#lib/server/files/upload.ts'
import { longWork, post } from '#lib/server/request.ts'
import { oneAtATime } from '#lib/session/one-at-a-time.ts'
import { fromDB } from '#lib/text/dates.ts'
import type { Visit } from '#lib/visit.ts'
import { openMenu } from '#lib/widgets/popup-menu.ts'
import { whileBusy } from '../busy-button.ts'

const importPath = 'system/sys/bdimport'

/** The size of a copy without any data, in bytes. */
const minCopySize = 11_840

/**
 * Finds the button through the icon that databasePanel draws; if that icon is not in the page, the
 * work runs unmarked.
 */
const busy = <T>(work: Promise<T>) => whileBusy('BDConfIco', work)

const mayReplace = () =>
  confirmed({
    title: 'Вы действительно хотите загрузить базу из копии?',
    text: 'Рекомендуем предварительно сделать резервную копию текущей базы данных. После загрузки новой базы старая будет удалена без возможности восстановления.',
    danger: true,
    no: 'Отмена',
    outside: false,
  })

/** Settings, lists and rights in the page are those of the replaced database. */
async function finishRestore(title: string, text?: string): Promise<void> {
  await ask({ icon: 'success', title, text, footer: 'Страница будет обновлена' })
  location.reload()
}

const exportBD = () => busy(download('system/sys/bdexport'))

async function importBD(): Promise<void> {
  // The chooser opens only after consent, and a choice without a file does nothing.
  if (await mayReplace()) fileChooser(([file]) => file && importFile(file), {})()
}

const oneRestore = oneAtATime(() =>
  tell('warning', 'Восстановление уже идёт', 'Дождитесь, пока сервер закончит'),
)

/** True once the server has replaced the database. */
async function restored(work: () => Promise<unknown>): Promise<boolean> {
  // Set only after the work has succeeded. If oneRestore does not run the work, this stays false
  // and the caller neither reports success nor reloads.
  let isDone = false
  await oneRestore(async () => {
    await work()
    isDone = true
  })
  return isDone
}

async function importFile(file: File): Promise<void> {
  // Checked before anything is sent: a file of 11,839 bytes is turned down, one of 11,840 goes on.
  if (file.size < minCopySize) return void tell('error', 'Не корректный файл', 'Документ пустой')
  // The upload begins inside the callback, so neither the transfer nor the busy mark starts before
  // oneRestore lets it through.
  if (await restored(() => busy(uploadFile(importPath, file, { name: 'bd' }))))
    await finishRestore('База данных успешно восстановлена')
}

async function listBD(visit: Visit): Promise<void> {
  const request = post<{ res?: Record<string, { id: string; date: string }> }>(
    'system/sys/bdlist',
    {},
    { visit },
  )
  // A reply without res counts as an empty list and ends in the message below instead of an empty
  // dialog.
  const copies = Object.values((await busy(request)).res ?? {})
  if (!copies.length) return void tell('info', 'На сервере нет сохранённых копий')
  const choices = copies.map(({ id, date }) => ({ value: String(id), label: fromDB(date, 'd f Y в H:i') }))
  await openFor(
    {
      area: 'system',
      id: 'FormRecoveryBDList',
      title: 'Восстановление базы данных',
      fields: [field.section('ListBD', { parts: [field.radios('file', 'Сохранённые копии', choices)] })],
      submit: 'Восстановить',
      // The early returns come before dialog.close(), so a missing choice, a refused question or a
      // restore that did not run does not close the dialog here.
      async submitted(dialog) {
        const file = dialog.text('file')
        if (!file) return tell('warning', 'Выберите копию')
        if (!(await mayReplace())) return
        // Blocked only after consent, and released by finally even when the request fails, so that
        // the user can try again.
        const unblock = blockUI(dialog.element)
        // A function and not a promise: calling post here would send the request at once, before
        // oneRestore has decided whether it may run.
        const request = () => post(importPath, { file }, { as: 'multipart', ...longWork, isChange: true })
        if (!(await restored(request).finally(unblock))) return
        dialog.close()
        await finishRestore('Готово', 'База данных восстановлена')
      },
    },
    0,
  )
}

export function databasePanel(visit: Visit) {
  const tools = [
    { name: 'Скачать копию', icon: 'fas fa-download', action: exportBD },
    { name: 'Загрузить из файла', icon: 'fas fa-upload', action: importBD },
    {
      name: 'Восстановить из сохранённой копии',
      icon: 'fas fa-clock-rotate-left',
      action: () => listBD(visit),
    },
  ]
  return panel(
    'База данных',
    html`<p>Загрузка и восстановление заменяют все данные компании. Сначала скачайте копию текущей базы.</p>
      <button
        type="button"
        class="btn btn-secondary dropdown-toggle"
        aria-haspopup="menu"
        @click=${(event: Event) => openMenu(tools, event.currentTarget as HTMLElement)}
      ><i id="BDConfIco" class="fas fa-database" aria-hidden="true"></i> Действия с базой</button>`,
  )
}
