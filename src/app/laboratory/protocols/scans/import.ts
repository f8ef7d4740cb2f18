/*
 * Runs the dialog in which a PDF of many scanned documents is uploaded, taken apart by the server
 * and attached to protocols. The drop zone sends the file, `followImport` reports the server's
 * progress, the result becomes rows to tick, and the ticked ones are attached; what is left can
 * then be downloaded. All these requests share one path and differ in their fields. `#rows` and
 * `#sid` describe the current package, `#attempt` bounds its life, and `#show` redraws the dialog
 * from this state.
 */
import { html, nothing, render } from 'lit-html'
import { toast } from '#lib/dialog/notice.ts'
import { blockUI } from '#lib/dialog/overlay.ts'
import { progressIn } from '#lib/dialog/progress.ts'
import { tell } from '#lib/dialog/question.ts'
import { dropZone, type Upload } from '#lib/form/attachments/drop-zone.ts'
import type { AnyDialog } from '#lib/form/dialog/dialog.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import { radios } from '#lib/form/fields/inputs.ts'
import { drawParts } from '#lib/form/fields/section.ts'
import { download, requireToken, withQuery } from '#lib/server/files/download.ts'
import { serverJob } from '#lib/server/push/job.ts'
import { longWork, post, type Reply, RequestFailure } from '#lib/server/request.ts'
import { holds } from '#lib/unsaved.ts'
import type { Visit } from '#lib/visit.ts'
import { protocols } from '../record.ts'
import { type FoundRow, foundRows, foundTable, type ImportResult, tickedPages } from './found.ts'
import './import.css'

const path = `${protocols}/docScanImport/start`
const formId = 'DocScanImportForm'

/** Takes a scanned package apart and attaches its documents to their protocols. */
export async function importScans(afterAttaching: () => unknown): Promise<void> {
  await openFor(
    {
      area: 'laboratory/protocols',
      id: formId,
      title: 'Импорт сканов документов из PDF',
      icon: 'fas fa-file-import',
      size: 'lg',
      submit: false,
      // Stays empty here: `#show` looks up this element and the one for the buttons by class and
      // renders into them, so both must exist before `ready`.
      view: () => html`<div class="scan-import"></div>`,
      buttons: () => html`<div class="scan-import-buttons"></div>`,
      ready: (dialog) => new ScanImport(dialog, afterAttaching),
    },
    0,
  )
}

interface ImportMessage {
  data?: {
    id: string
    title?: string
    process?: { percentage: number; page: number; total: number }
    finish?: boolean
  }
}

const followImport = serverJob<ImportMessage, true>({
  command: 'docLabScanImport',
  id: ({ data }) => data?.id,
  // Without `process` there is neither a message nor a percentage. Page 3 of 10 gives "Проверено:
  // 3 из 10". `result` stays undefined until the message with `finish`.
  read: ({ data }) => ({
    title: data?.title || undefined,
    message: data?.process && `Проверено: ${data.process.page} из ${data.process.total}`,
    percent: data?.process?.percentage,
    result: data?.finish ? true : undefined,
  }),
})

const parameters = [
  radios(
    'fType',
    'Тип документа:',
    [
      { value: '1', label: 'Протокол' },
      { value: '2', label: 'Акты' },
    ],
    { value: 2, width: 6 },
  ),
  radios(
    'hasFile',
    'Если скан уже загружен:',
    [
      { value: '1', label: 'Заменить' },
      { value: '0', label: 'Пропустить' },
    ],
    { value: 0, width: 6 },
  ),
]

const requirements = html`<div class="alert alert-warning mt-3 mb-0">
  <b>* Обязательные требования для подгрузки документов :</b>
  <div>1. Использовать только PDF формат</div>
  <div>2. Наличие QR кода на первой странице документа</div>
  <div>3. На одной странице запрещено размещать более 1 документа (например 2 акта)</div>
  <div>4. Протокол должен быть минимум со статусом "Утвержден"</div>
</div>`

/**
 * The stage changes only through `#show`, which draws at once, so the rows and the package's id
 * have to be set before it is called.
 */
class ScanImport {
  readonly #dialog: AnyDialog
  readonly #afterAttaching: () => unknown
  /**
   * One element for the dialog's whole life: the upload and the processing both write their
   * progress into it, and redraws put the same element back.
   */
  readonly #status = document.createElement('div')
  #stage: 'choosing' | 'working' | 'found' | 'attached' = 'choosing'
  /** Ends with "Загрузить другой", and all requests for the package with it. */
  #attempt: Visit
  #choose = () => {}
  #sid = ''
  #rows: FoundRow[] = []

  constructor(dialog: AnyDialog, afterAttaching: () => unknown) {
    this.#dialog = dialog
    this.#afterAttaching = afterAttaching
    // Gives `#restart` an attempt to end; it is replaced there straight away.
    this.#attempt = dialog.visit.inner()
    holds(dialog.visit, () => this.#hasRest, 'rest')
    this.#restart()
  }

  get #hasRest(): boolean {
    // False for an empty package, which therefore offers neither attaching nor downloading.
    return this.#rows.some(({ isAttached }) => !isAttached)
  }

  #restart(): void {
    this.#attempt.end()
    this.#attempt = this.#dialog.visit.inner()
    this.#sid = ''
    this.#rows = []
    // Must come before `#show`: the drawn buttons take the value that `#choose` has at that
    // moment. The inner visit lets the upload end while the attempt goes on.
    this.#takeOneFile(this.#attempt.inner())
    this.#show('choosing')
  }

  #takeOneFile(upload: Visit): void {
    const progress = progressIn(this.#status, 'Загрузка файла')
    const draw = ({ state, percent }: Upload) => {
      progress.title(state === 'failed' ? 'Ошибка загрузки' : 'Отправка документа')
      if (state === 'failed') return progress.fail('Ошибка')
      progress.message(`Отправлено: ${Math.round(percent)}%`)
      progress.percent(percent)
      this.#show('working')
    }
    const done = (reply: Reply) => {
      // A reply without an id leaves no job to follow, so it counts as a failure even though the
      // request itself went through.
      if (!reply.id) throw new RequestFailure(200, '', reply)
      // Ends only the upload's visit; the attempt stays open for the processing that starts next.
      upload.end()
      this.#getResult(String(reply.id))
    }
    const zone = { path, name: 'doc', accepted: 'application/pdf', fields: () => this.#fields(), draw, done }
    this.#choose = dropZone(this.#dialog.element, zone, upload).choose
  }

  #fields() {
    return {
      fType: this.#dialog.text('fType'),
      hasFile: this.#dialog.text('hasFile'),
      sid: this.#sid,
      save: '',
    }
  }

  async #getResult(sid: string): Promise<void> {
    // Kept in a constant because `#restart` replaces `#attempt`: both waits below stay tied to the
    // package they were started for.
    const visit = this.#attempt
    const progress = progressIn(this.#status, 'Обработка документа')
    progress.message('Обработка')
    await followImport(sid, { show: () => progress, visit })
    const show = { sid, action: 'show' }
    // The rows are asked for only after the job has finished. A failure is shown in the progress
    // and then passed on.
    const result = await post<ImportResult>(path, show, { visit, ...longWork }).catch((failure) => {
      progress.fail('Ошибка')
      throw failure
    })
    this.#sid = sid
    this.#rows = foundRows(result)
    this.#show('found')
  }

  async #attach(): Promise<void> {
    const fields = { ...this.#fields(), reslist: tickedPages(this.#rows) }
    const options = { as: 'multipart', ...longWork, isChange: true } as const
    const reply = await post<Reply & { count?: number; res?: object }>(path, fields, options)
    if (Number(reply.count) > 0) tell('success', `Успешно загружено ${reply.count} документов`)
    else toast('warning', 'Ни один документ не прикреплен', reply.title)
    // Ticks whatever is left, even rows the user had unticked, so that it is ready for download.
    // If the reply's `res` has key 5 but not 6, row 5 gets its check mark and `tickedPages` then
    // gives row 6 alone.
    for (const row of this.#rows)
      Object.assign(row, { isAttached: row.key in (reply.res ?? {}), isTicked: true })
    this.#afterAttaching()
    this.#show('attached')
  }

  async #downloadRest(): Promise<void> {
    const sid = this.#sid
    const reslist = tickedPages(this.#rows)
    if (!Object.keys(reslist).length) return void tell('error', 'Ошибка!', 'Ни один документ не выбран')
    // Two steps: the first request has the file prepared and returns its token, the second
    // downloads it by that token.
    const reply = await post(path, { sid, save: 1, reslist }, longWork)
    await download(withQuery(path, { d: 1, sid, file: requireToken(reply?.file) }), {
      name: 'Не загруженные',
    })
  }

  #whileBlocked(work: Promise<void>): Promise<void> {
    // `blockUI` runs at once, when the work has already started, and what it returns is called
    // when the work settles, after a failure too.
    return work.finally(blockUI(this.#dialog.element.querySelector('.modal-content')))
  }

  #show(stage = this.#stage): void {
    this.#stage = stage
    // Keeps the package and the ticks behind the lock screen.
    if (stage === 'working' || stage === 'found') this.#dialog.markChanged()
    else this.#dialog.markUnchanged()
    const part = (selector: string) => this.#dialog.element.querySelector<HTMLElement>(selector)!
    // Changes the row in place, then redraws with the stage unchanged. `tickedPages` later reads
    // the same objects.
    const flip = (row: FoundRow) => {
      row.isTicked = !row.isTicked
      this.#show()
    }
    // The parameters are hidden, not removed, after the choice of a file: `#attach` asks the
    // dialog for both of them again.
    render(
      html`<div id="DocScanParams" ?hidden=${stage !== 'choosing'}>
          ${drawParts(parameters, { id: formId, isNew: true })}
          <button type="button" class="drop-area mt-3" @click=${this.#choose}>
            <i class="fas fa-cloud-arrow-up" aria-hidden="true"></i>
            <span>Переместите файл сюда или нажмите кнопку "Выбрать файл"</span>
          </button>
          ${requirements}
        </div>
        <div id="DocScanRes" ?hidden=${stage === 'choosing'}>
          ${stage === 'working' ? html`<div class="StatusRes" role="status">${this.#status}</div>` : foundTable(this.#rows, flip)}
        </div>`,
      part('.scan-import'),
    )
    render(this.#buttons(), part('.scan-import-buttons'))
  }

  #buttons() {
    const stage = this.#stage
    const button = (id: string, label: string, act: () => unknown, look = 'btn-primary') =>
      html`<button type="button" id=${id} class="btn ${look}" @click=${act}>${label}</button>`
    if (stage === 'choosing') return button('OpenPDFFile', 'Выбрать файл', this.#choose)
    // Starting over is offered at every stage after the choice, also during the upload and the
    // processing. Attaching needs found rows, and downloading needs rows that attaching has left
    // over.
    return html`${button('RestartDocImport', 'Загрузить другой', () => this.#restart(), 'btn-secondary')}
      ${stage === 'found' && this.#hasRest ? button('AttachScans', 'Прикрепить', () => this.#whileBlocked(this.#attach())) : nothing}
      ${stage === 'attached' && this.#hasRest ? button('DownloadOtherPDF', 'Скачать выделенные', () => this.#whileBlocked(this.#downloadRest())) : nothing}`
  }
}
