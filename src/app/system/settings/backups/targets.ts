/*
 * Builds the backup settings, with one section for a cloud disk and one for an FTP server, each
 * ending in buttons to test and start a backup and a status line. What differs between the two is
 * held in a Target, which run turns into live controls. Clicks, status checks and pushes all
 * change one state object through show, which then redraws the controls. The first check waits for
 * the form's filled event, because it has to read whether the target is set up.
 */
import { html, nothing, render } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import type { Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { fieldsSaved } from '#lib/form/save-field.ts'
import { channelRestored, whenPushed } from '#lib/server/push/push.ts'
import { longWork, post, quietly, type Reply } from '#lib/server/request.ts'
import { sanitised } from '#lib/text/sanitised.ts'
import { actionButton } from '../busy-button.ts'
import { systemSettings } from '../system-settings.ts'
import { diskUse } from './disk-space.ts'

/** A place that the server copies its data to. */
interface Target {
  /** Its name in pushes. */
  mod: string
  /**
   * Tests, starts and status checks all go to this path, told apart by the flag in the body.
   */
  path: string
  /** It is set up once this field is filled. */
  setting: string
  /**
   * The status id has to begin with lastSync, because backup in backup-status.ts finds the element
   * by that prefix.
   */
  ids: { test: string; start: string; status: string }
  /** Milliseconds between status checks; without it pushes keep the status current. */
  pollPause?: number
  tested(reply: Reply): unknown
}

function freeSpace({ free, space }: Reply) {
  // Without both numbers there is nothing to work out, so the success message appears without
  // details.
  if (free === undefined || space === undefined) return undefined
  // With 25 free of 100, used is 75 and the bar is orange; at 0 used the bar is left out.
  const { used, color } = diskUse(Number(free), Number(space))
  const bar = html`<div class="progress mt-2">
    <div class="progress-bar progress-bar-striped progress-bar-animated ${color}" style="width: ${used}%"></div>
  </div>`
  return html`<div class="text-center">${`Свободно ${free} ГБ  из ${space} ГБ`}</div>${used > 0 ? bar : nothing}`
}

const cloud: Target = {
  mod: 'yandex',
  path: 'system/backup',
  setting: 'sysbackup[yandex]',
  ids: { test: 'TestBackUP', start: 'StartBackUP', status: 'lastSync' },
  tested: (reply) => tell('success', 'Резервное копирование настроено корректно', freeSpace(reply)),
}

const ftp: Target = {
  mod: 'ftp',
  path: 'system/backup_ftp',
  setting: 'sysftpbackup[ip]',
  ids: { test: 'TestBackUP_FTP', start: 'StartBackUP_FTP', status: 'lastSyncFTP' },
  pollPause: 2500,
  tested: () => tell('success', 'Настроено', 'Резервное копирование на FTP настроено корректно'),
}

/**
 * The part draws only an empty block; run finds it by the class made from mod and renders the
 * controls into it.
 */
const controls = (target: Target): Part => ({
  draw: () => html`<div class="col-12 ${target.mod}"></div>`,
  start: (form) => run(target, form),
})

function run({ mod, path, setting, ids, pollPause, tested }: Target, form: Form): void {
  const { visit } = form
  // The start flag covers the user's own request, while isRunning is what the server last
  // reported; either one disables the start button.
  const state = { status: '', test: false, start: false, isRunning: false }

  // Merges the change into the state, so a caller passes only what is new and the other values
  // survive.
  function show(change: Partial<typeof state> = {}): void {
    const { status, test, start, isRunning } = Object.assign(state, change)
    const started = () => tell('success', 'Резервное копирование запущено')
    render(
      html`<div class="button-row">
        ${actionButton({ id: ids.test, label: 'Проверить', icon: 'fas fa-rotate', isBusy: test, action: () => order('test', tested) })}
        ${actionButton({ id: ids.start, label: 'Запустить', icon: 'fas fa-play', isBusy: start || isRunning, action: () => order('start', started) })}
        <span id=${ids.status}>${sanitised(status)}</span>
      </div>`,
      form.element.querySelector<HTMLElement>(`.${mod}`)!,
    )
  }

  /** Waits until the settings are saved, because the server works with the stored ones. */
  async function order(action: 'test' | 'start', done: (reply: Reply) => unknown): Promise<void> {
    // Set before the wait for saving, so the button is already disabled then; finally clears it on
    // success, unsaved settings and failure alike.
    show({ [action]: true })
    try {
      if (await fieldsSaved(form.element))
        done(await post(path, { [action]: true }, { ...longWork, visit, isChange: true }))
      else tell('error', 'Настройки не сохранены', 'Исправьте отмеченные поля и повторите')
    } finally {
      show({ [action]: false })
    }
  }

  async function check(): Promise<void> {
    // While the setting is empty no request is sent and the status stays as it is.
    if (!form.text(setting)) return
    const request = quietly(post<{ status?: string; state?: boolean }>(path, { check: true }))
    // Keyed by mod, so that the checks of the two targets are kept apart within the visit they
    // share.
    const reply = await visit.latest(mod, request)
    if (reply) show({ status: reply.status ?? '', isRunning: Boolean(reply.state) })
    else show({ status: 'Не удалось получить статус' })
  }

  async function poll(): Promise<void> {
    await check()
    // The next check is timed only after this one has ended, so slow replies do not pile up. The
    // loop also goes on while the setting is empty, so a target filled in later is picked up.
    if (pollPause) visit.after(pollPause, poll)
  }

  whenPushed<{ mod?: string; status?: string }>(
    'backup',
    (message) => message.mod === mod && show({ status: message.status ?? '' }),
    visit,
  )
  // A push sent while the channel was down may have been missed, so a target that does not poll
  // asks again once it is back.
  if (!pollPause) channelRestored.on(check, visit)
  // Only the first filling may start this, because another call would add a second polling loop
  // beside the first.
  form.element.addEventListener('filled', poll, { once: true })
  // Draws the buttons at once, without waiting for the form to be filled or a status to arrive.
  show()
}

export const backupSettings = systemSettings({
  id: 'SysConfBackup',
  parts: [
    field.section('CloudBackup', {
      title: 'Облачный диск',
      parts: [field.password(cloud.setting, 'Токен доступа'), controls(cloud)],
    }),
    field.section('FtpBackup', {
      title: 'FTP-сервер',
      parts: [
        field.text(ftp.setting, 'Адрес', { width: 8 }),
        field.number('sysftpbackup[port]', 'Порт', { width: 4, min: 1, max: 65_535 }),
        field.text('sysftpbackup[login]', 'Логин', { width: 6 }),
        field.password('sysftpbackup[pwd]', 'Пароль', { width: 6 }),
        field.text('sysftpbackup[dir]', 'Папка'),
        controls(ftp),
      ],
    }),
  ],
})
