/*
 * Runs the scan tab: upload, then placing signatures and stamps on the pages, then the download.
 * The upload's reply creates a `ScanJob`, and pushed messages go to that job, which calls back to
 * `#draw` whenever its state changes. `#draw` rebuilds the whole view from the job's stage, while
 * the canvas and the signers' selects are lasting elements that each drawing puts back in place.
 * Starting over drops the job but keeps the signers.
 */
import { html, nothing, render } from 'lit-html'
import { ownOrganisations } from '#lib/data/settings.ts'
import { confirmed } from '#lib/dialog/question.ts'
import { embed } from '#lib/page/embed.ts'
import { whenPushed } from '#lib/server/push/push.ts'
import { icon } from '#lib/text/icon.ts'
import { holds } from '#lib/unsaved.ts'
import type { Visit } from '#lib/visit.ts'
import { serverSelect } from '#lib/widgets/select/server-select.ts'
import { BoxEditor, pageButton } from '../box-editor.ts'
import { documentFormats, fileHeading, uploadArea } from '../upload-area.ts'
import { type Insert, path, ScanJob, type ScanMessage, signerColor, type Uploaded } from './job.ts'

/**
 * Bounds the waiting list while no document is open; beyond it the oldest messages are dropped.
 */
const maxKept = 1000

/** Makes a document look printed, signed by hand, stamped and scanned. */
export class ScanTool {
  readonly #element: HTMLElement
  readonly #visit: Visit
  readonly #editor = new BoxEditor('myScanFile')
  /** The signers stay for the next document. */
  readonly #signers: { select: HTMLSelectElement; holder: HTMLElement }[] = []
  /** Messages that came before the reply to the upload. */
  #early: ScanMessage[] = []
  #job?: ScanJob

  constructor(element: HTMLElement, visit: Visit) {
    this.#element = element
    this.#visit = visit
    holds(visit, () => Boolean(this.#job), 'rest')
    whenPushed<ScanMessage>('eScan', (message) => this.#hear(message), visit)
    this.#addSigner()
  }

  /**
   * Without a job there is no id to compare with yet, so messages are kept unfiltered and `take`
   * sorts them out later.
   */
  #hear(message: ScanMessage): void {
    if (this.#job) this.#job.take(message)
    else this.#early = [...this.#early, message].slice(-maxKept)
  }

  /**
   * The job must be set before the replay, because `take` redraws and the drawing reads `#job`.
   * `splice(0)` empties the list while handing over its messages in their order of arrival, so
   * none is replayed for the next document.
   */
  #begin(uploaded: Uploaded): void {
    this.#job = new ScanJob(uploaded, this.#visit.inner(), () => this.#draw())
    for (const message of this.#early.splice(0)) this.#job.take(message)
    this.#draw()
  }

  /**
   * Ends the job's own inner visit, not the tool's, which goes on listening for messages. An arrow
   * function in a field, because it is passed on as a bare callback and still needs `this`.
   */
  #startOver = (): void => {
    this.#job?.visit.end()
    this.#job = undefined
    this.#editor.isRemoving = false
    this.#draw()
  }

  /**
   * Each select is rendered once into a holder of its own, and later drawings insert that same
   * holder. The select widget and the chosen person therefore survive every redraw. Rows are only
   * ever added, so a signer's number and colour stay the same.
   */
  #addSigner(): void {
    const row = this.#signers.length + 1
    const holder = document.createElement('div')
    render(html`<select class="form-select" id="uid-${row}"></select>`, holder)
    const select = holder.querySelector('select')!
    const box = serverSelect(select, `${path}?action=hint`, { placeholder: 'Сотрудник' })
    box.element.querySelector('input')!.ariaLabel = `Подписант ${row}`
    this.#signers.push({ select, holder })
    this.#draw()
  }

  #toggleRemoving(): void {
    this.#editor.isRemoving = !this.#editor.isRemoving
    this.#draw()
  }

  async #generate(job: ScanJob, event: SubmitEvent): Promise<void> {
    event.preventDefault()
    // Read before the question is asked: `currentTarget` is null once the event has been
    // dispatched.
    const look = new FormData(event.currentTarget as HTMLFormElement)
    const title = 'Начинаем генерировать скан?'
    const text = 'Внимание! Сформированный документ не имеет юридической силы!'
    // The stage is checked here as well as in the view, since Enter in the number field can submit
    // a form that has no submit button.
    if (job.stage !== 'ready' || !(await job.visit.keep(confirmed({ title, text })))) return
    await job.generate({ compress: Number(look.get('compress')), black: Number(look.get('blackColor')) })
  }

  /**
   * With a job it shows the heading and either the result or the work step; without one, the
   * upload. The job passes through this method on each change, so it must stay cheap to repeat and
   * keep no state of its own.
   */
  #draw(): void {
    const job = this.#job
    render(
      job
        ? html`<div id="RI_step_new">${fileHeading(job.uploaded.name ?? '', 'Другой файл', this.#startOver)}</div>
            ${job.stage === 'finished' ? this.#result(job) : this.#workStep(job)}`
        : this.#uploadStep(),
      this.#element,
    )
  }

  /**
   * The reply needs a `sid`, by which the job later recognises its messages.
   */
  #uploadStep() {
    const area = uploadArea<Uploaded>({
      id: 'IMPStep1',
      path: `${path}?action=new`,
      formats: documentFormats,
      needs: 'sid',
      done: (uploaded) => this.#begin(uploaded),
    })
    return html`<div id="RI_step_1"><h3>Документ для скана</h3>${embed(area, this.#visit)}</div>`
  }

  #result(job: ScanJob) {
    return html`<div id="statusInfo" class="text-center" role="status">
      <h3>${icon('fas fa-circle-check fa-2x text-success d-block mx-auto mb-2')} Готово</h3>
      <button type="button" class="btn btn-lg btn-primary m-1" @click=${() => job.download()}>${icon('fas fa-download')} Скачать</button>
      <button type="button" class="btn btn-lg btn-secondary m-1" @click=${this.#startOver}>${icon('fas fa-rotate-left')} Создать новый</button>
    </div>`
  }

  /**
   * Page buttons follow the announced count, so a button can appear before its page does and shows
   * a spinner until the picture is there. The colour choice sends its index, 0 for colour and 1
   * for black and white. During the generation the page area is inert, because the boxes have
   * already been sent and moving them would no longer change the result.
   */
  #workStep(job: ScanJob) {
    const { page, pages, pageCount, activePage, stage } = job
    const { isRemoving } = this.#editor
    // A count of 3 gives 1, 2, 3; a count of 0 gives no buttons.
    const numbers = Array.from({ length: pageCount }, (_, index) => index + 1)
    return html`<div id="RI_step_3" class="signing-columns">
      <div class="signing-options">
        ${this.#inserts(job)}
        <form class="signing-options" @submit=${(event: SubmitEvent) => this.#generate(job, event)}>
          <div>
            <label class="form-label" for="compress">Качество изображения, %</label>
            <input class="form-control" type="number" id="compress" name="compress" min="10" max="100" value="70" required />
          </div>
          <div role="radiogroup" aria-label="Цвет">${['Цветной', 'Чёрно-белый'].map(
            (label, value) => html`<label class="form-check form-check-inline">
              <input class="form-check-input" type="radio" name="blackColor" value=${value} ?checked=${!value} /> ${label}
            </label>`,
          )}</div>
          ${
            stage === 'ready'
              ? html`<button type="submit" class="btn btn-primary" id="StartToMake">${icon('fas fa-play')} Сформировать скан</button>`
              : html`<div id="statusInfo" role="status"><b>${icon('fas fa-spinner fa-spin')} ${job.title}</b><div>${job.message}</div></div>`
          }
        </form>
      </div>
      <div ?inert=${stage === 'generating'}>
        <div class="page-bar">
          <button type="button" class="btn btn-sm ${isRemoving ? 'btn-danger active' : 'btn-secondary'}" id="RemoveStamp"
            title="Нажмите на рамку, чтобы убрать её" aria-pressed=${isRemoving} @click=${() => this.#toggleRemoving()}
          >${icon('fas fa-eraser')} Убирать рамки</button>
          <span id="eScanPageChange">${numbers.map((number) => pageButton(number, activePage, () => job.show(number), Boolean(pages[number]?.data)))}</span>
        </div>
        <div id="pageContent">${page ? this.#editor.show(page) : nothing}</div>
      </div>
    </div>`
  }

  /**
   * Insert buttons stay disabled until a page is shown, as a box needs a page to go to, and again
   * during the generation.
   */
  #inserts(job: ScanJob) {
    const isClosed = !job.page || job.stage === 'generating'
    const signerRow = (
      { select, holder }: { select: HTMLSelectElement; holder: HTMLElement },
      index: number,
    ) => {
      // The same number goes to `signerColor` here and in `insert`, so the swatch beside a signer
      // matches the frame of that signer's signature.
      const row = index + 1
      // The select is read at the moment of the click, so a person chosen after the last drawing
      // counts.
      const button = (type: Insert['type'], label: string, look: string) =>
        html`<button type="button" class="btn btn-secondary" title=${label} aria-label=${label} ?disabled=${isClosed}
          @click=${() => job.insert({ type, val: select.value, row })}>${icon(`fas ${look}`)}</button>`
      return html`<div class="signer-row">
        <span class="scolr" style="background: ${signerColor(row)}"></span>${holder}
        ${button('sign', 'Вставить подпись', 'fa-signature')}${button('signStamp', 'Вставить подпись с печатью', 'fa-stamp')}
      </div>`
    }
    return html`${this.#signers.map(signerRow)}
      <button type="button" class="btn btn-secondary" @click=${() => this.#addSigner()}>${icon('fas fa-plus')} Подписант</button>
      <div class="signing-options" id="eSignOrgBTN">${ownOrganisations().map(
        ({ value, label }) => html`<button type="button" class="btn btn-secondary" ?disabled=${isClosed}
          @click=${() => job.insert({ type: 'stamp', val: value, row: value })}>${icon('fas fa-stamp')} Печать ${label}</button>`,
      )}</div>`
  }
}
