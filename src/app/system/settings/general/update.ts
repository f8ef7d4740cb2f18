/*
 * Shows the client and server versions and updates the system, either to a version the server has
 * found or from a chosen file. Both ways ask first and send their work to the same path. After
 * success both end in RebootSystem, which counts down in a dialog and reloads the page.
 */
import { html, render } from 'lit-html'
import { GConf } from '#lib/config.ts'
import { data, settingsTaken } from '#lib/data/settings.ts'
import { ask, confirmed, tell } from '#lib/dialog/question.ts'
import { dropZone, type Upload } from '#lib/form/attachments/drop-zone.ts'
import { tellUploadReply } from '#lib/form/attachments/failure.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import { panel } from '#lib/page/panel.ts'
import { longWork, post } from '#lib/server/request.ts'
import { Visit } from '#lib/visit.ts'
import { whileBusy } from '../busy-button.ts'

const path = 'system/sys/update'
const secondsToRestart = 5

export async function checkUpdate(visit: Visit): Promise<void> {
  const check = post<{ new?: boolean; v?: string }>(path, { check: true }, { visit, ...longWork })
  // The check and the update are marked as busy separately, so the button is not left spinning
  // while the question waits for an answer.
  const found = await whileBusy('SysInfoIco', check)
  // Both the flag and the version are needed; a reply with only one of them is treated as up to
  // date.
  if (!found.new || !found.v)
    return void tell('success', 'Версия актуальна', 'Установлена последняя версия Korvim')
  const text = `Хотите обновиться до последней версии ${found.v}?`
  if (!(await confirmed({ icon: 'question', title: 'Найдено обновление Korvim', text }))) return
  await whileBusy('SysInfoIco', post(path, { fromServer: true }, { ...longWork, isChange: true }))
  RebootSystem()
}

/** The countdown belongs to no page, because the client has to be reloaded wherever the user is. */
function RebootSystem(): void {
  // The dialog receives this element once, and each tick renders into it, so the dialog itself
  // need not be opened again.
  const line = document.createElement('span')
  let left = secondsToRestart
  const draw = () =>
    render(
      left < 0
        ? 'Перезагрузка...'
        : html`Страница будет обновлена через <b id="RestartTimeOut">${left}</b> секунд`,
      line,
    )
  const stop = new Visit().every(1000, () => {
    left--
    draw()
    // The line counts from 5 down to 0, and the reload comes on the sixth tick, when left is -1.
    if (left >= 0) return
    // Stopped first, so that no further tick asks for another reload while the page is still going
    // away.
    stop()
    location.reload()
  })
  draw()
  // There are no buttons, because the reload follows without an answer.
  ask({
    icon: 'success',
    title: 'Система успешно обновлена',
    text: html`${line}`,
    buttons: [],
    outside: false,
  })
}

const mayUpdateFromFile = () =>
  confirmed({
    title: 'Вы действительно хотите обновить систему из файла?',
    text: 'Рекомендуем предварительно сделать резервную копию текущей базы данных.',
    no: 'Отмена',
  })

/**
 * A failed upload gives empty text, which removes the bar; the other states draw it with their
 * percentage.
 */
const progress = ({ state, percent }: Upload) =>
  state !== 'failed'
    ? html`<div class="progress mt-3" role="progressbar" aria-label="Загрузка обновления" aria-valuenow=${percent}>
        <div class="progress-bar progress-bar-striped progress-bar-animated" style="width: ${percent}%">${percent}%</div>
      </div>`
    : ''

export const versionPanel: Embeddable = {
  id: 'version',
  view: (visit) =>
    panel(
      'Версия системы',
      html`<p>
          Клиент: <b class="KVVersion">${GConf.ver}</b><br />Сервер: <b class="server-version"></b>
        </p>
        <div class="button-row">
          <button type="button" class="btn btn-primary" @click=${() => checkUpdate(visit)}>
            <i id="SysInfoIco" class="fas fa-rotate" aria-hidden="true"></i> Проверить обновления
          </button>
          <button type="button" class="btn btn-secondary" id="KVUpdate">
            <i class="fas fa-file-zipper" aria-hidden="true"></i> Обновить из файла
          </button>
        </div>
        <div id="KorvimVersionControl"></div>`,
    ),
  enter(visit, element) {
    // Shows a dash until the settings hold a server version.
    const showServer = () =>
      render(data.sets.system?.version ?? '—', element.querySelector<HTMLElement>('.server-version')!)
    showServer()
    // Draws the version again when the settings are told to have changed, for as long as the visit
    // lasts.
    settingsTaken.on(showServer, visit)
    const button = element.querySelector<HTMLButtonElement>('#KVUpdate')!
    const draw = (upload: Upload) => {
      // Disabled during sending so that a second file cannot be chosen; any other state, failure
      // included, enables it again.
      button.disabled = upload.state === 'sending'
      render(progress(upload), element.querySelector<HTMLElement>('#KorvimVersionControl')!)
    }
    // The zone is not on the page: a dropped file would skip the question.
    const { choose } = dropZone(
      document.createElement('div'),
      { path, name: 'firmware', megabytes: 300, draw, done: RebootSystem, failed: tellUploadReply },
      new Visit(),
    )
    // The file chooser opens only after a yes, and the upload can begin only from there.
    visit.on(button, 'click', async () => (await mayUpdateFromFile()) && choose())
  },
}
