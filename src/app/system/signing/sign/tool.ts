/*
 * Runs the signing tab: upload, options and certificate, then the signature. `#open` holds
 * everything about the current document and `#ticks` the chosen options; each change ends in
 * `#draw`, which rebuilds the view from them. Turning the visible stamp on loads the page list and
 * then pictures one at a time, on which a box can be placed. `#sign` gathers all this into an
 * `Order`. The certificate list and the canvas are lasting elements that outlive a single
 * document.
 */
import { html, nothing, render } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { tell } from '#lib/dialog/question.ts'
import { embed } from '#lib/page/embed.ts'
import { loadingState } from '#lib/page/states.ts'
import type { Fields } from '#lib/server/fields.ts'
import { longWork, post, RequestFailure } from '#lib/server/request.ts'
import { holds } from '#lib/unsaved.ts'
import type { Visit } from '#lib/visit.ts'
import { type Box, BoxEditor, newBoxPlace, type PagePicture, pageButton } from '../box-editor.ts'
import { documentFormats, fileHeading, uploadArea } from '../upload-area.ts'
import { CertificateChoice } from './certificates.ts'
import { type Order, path, signDocument } from './signing.ts'

/** `rz` is the file's extension, with its dot. */
type Uploaded = Fields & { sid: string; rz: string }

interface DocumentPage {
  /** In the document's own units. */
  width: number
  picture?: PagePicture
}

interface OpenDocument {
  uploaded: Uploaded
  file: File
  /** Ends when the user starts over, and takes late replies with it. */
  visit: Visit
  pages?: Record<string, DocumentPage>
  activePage?: number
}

const colors = { blue: 'Синий', black: 'Чёрный', red: 'Красный' }

/**
 * The size is given in document units and scaled to the picture: at 4 pixels per unit, 85 by 23
 * becomes 340 by 92 pixels.
 */
const signingBox = (pixelsPerUnit: number): Box => ({
  ...newBoxPlace,
  width: Math.round(85 * pixelsPerUnit),
  height: Math.round(23 * pixelsPerUnit),
  text: 'Информация об ЭЦП',
  fill: 'rgba(19,69,183,0.76)',
})

/**
 * Turns pixels back into document units with the same ratio. A picture 840 pixels wide of a page
 * 210 units wide has 4 pixels per unit, so a box at (200, 300) gives (50, 75). Pages without a
 * picture or a box are left out, and just the first box of a page counts.
 */
const boxCorners = (pages: OpenDocument['pages'] = {}) =>
  Object.fromEntries(
    Object.entries(pages).flatMap(([number, { width, picture }]) => {
      const [box] = picture?.box ?? []
      if (!picture || !box) return []
      const pixelsPerUnit = picture.mw / width
      return [[number, { x: box.x / pixelsPerUnit, y: box.y / pixelsPerUnit }]]
    }),
  )

/** Signs a document with the user's certificate, as it is or as a PDF with a visible box. */
export class SignTool {
  readonly #element: HTMLElement
  readonly #visit: Visit
  readonly #certificates = new CertificateChoice()
  readonly #editor = new BoxEditor('myEtpFile')
  readonly #ticks = { topdf: false, add_stamp: false, master: false }
  #color = 'blue'
  #open?: OpenDocument
  #isSigning = false

  constructor(element: HTMLElement, visit: Visit) {
    this.#element = element
    this.#visit = visit
    holds(visit, () => Boolean(this.#open), 'rest')
    this.#draw()
  }

  /**
   * The certificates are started with the tool's visit and not the document's, because the list
   * stays when the user starts over. For later documents that call returns at once.
   */
  #take(uploaded: Uploaded, file: File): void {
    this.#open = { uploaded, file, visit: this.#visit.inner() }
    this.#draw()
    this.#certificates.start(this.#visit)
  }

  /**
   * The ticks that depend on the kind of document are cleared; the enhancement, the colour and the
   * certificate stay for the next one.
   */
  #startOver(): void {
    this.#open?.visit.end()
    this.#open = undefined
    Object.assign(this.#ticks, { topdf: false, add_stamp: false })
    this.#draw()
  }

  /**
   * A stamp needs a PDF: either the upload is one or it is to be converted.
   */
  #mayStamp({ uploaded }: OpenDocument): boolean {
    return this.#ticks.topdf || uploaded.rz === '.pdf'
  }

  /**
   * Changes one tick and brings the stamp into line with it: unticking the conversion of a .docx
   * also unticks its stamp. Pages are loaded when the stamp is first wanted; once a page is active
   * they are there and nothing is asked again.
   */
  async #toggle(open: OpenDocument, name: 'topdf' | 'add_stamp' | 'master'): Promise<void> {
    const ticks = this.#ticks
    ticks[name] = !ticks[name]
    ticks.add_stamp &&= this.#mayStamp(open)
    this.#draw()
    if (!ticks.add_stamp || open.activePage) return
    try {
      await this.#loadPages(open)
    } catch (failure) {
      // Without pages there is nothing to stamp, so the tick goes back, and ticking it again
      // retries.
      ticks.add_stamp = false
      this.#draw()
      throw failure
    }
  }

  /**
   * Page 1 must be in the reply, since it is the one shown first; a reply without it is treated as
   * a failure, which `#toggle` catches.
   */
  async #loadPages(open: OpenDocument): Promise<void> {
    const { uploaded, file, visit } = open
    const record = { ...uploaded, id: uploaded.sid, name: file.name, inPDF: uploaded.rz === '.pdf' }
    const request = post<Pick<OpenDocument, 'pages'>>(`${path}?action=info`, record, longWork)
    const { pages } = await visit.latest('pages', request)
    if (!pages?.[1]) throw new RequestFailure(200, '', { mess: 'Сервер не прочитал страницы документа' })
    // A second reply does not replace pages that may already have pictures and boxes.
    open.pages ??= pages
    this.#draw()
    await this.#showPage(open, 1)
  }

  /**
   * The page becomes active after its picture has arrived, so the previous one stays on screen
   * meanwhile, and also if the request fails.
   */
  async #showPage(open: OpenDocument, number: number): Promise<void> {
    const page = open.pages?.[number]
    if (!page) return
    await open.visit.latest('page', fetchPicture(open.uploaded.sid, number, page))
    open.activePage = number
    this.#draw()
  }

  /**
   * A page has one box or none. Removing it sets `undefined`, so `boxCorners` skips the page, and
   * a box placed again starts from the initial position.
   */
  #toggleBox({ width, picture }: DocumentPage): void {
    if (picture) picture.box = picture.box ? undefined : [signingBox(picture.mw / width)]
    this.#draw()
  }

  /**
   * Conversion or a stamp makes the order one for a new document; with neither, the upload is
   * signed as it is. Conversion alone works without loaded pages, as `boxCorners` then gives an
   * empty object.
   */
  async #sign({ uploaded: { sid: id, rz }, file, pages }: OpenDocument): Promise<void> {
    const certificate = this.#certificates.chosen
    if (!certificate) return void tell('warning', 'Нет сертификата', 'Для подписи нужен сертификат ЭЦП')
    const { topdf: to_pdf, add_stamp, master } = this.#ticks
    const order: Order = { id, rz, file, certificate, master }
    if (to_pdf || add_stamp)
      order.newDocument = { color: this.#color, to_pdf, add_stamp, pages: boxCorners(pages) }
    // Disables the button for the whole signing, and `finally` enables it again after a failure
    // too.
    this.#isSigning = true
    this.#draw()
    try {
      await signDocument(order)
    } finally {
      this.#isSigning = false
      this.#draw()
    }
  }

  #draw(): void {
    render(this.#open ? this.#signingStep(this.#open) : this.#uploadStep(), this.#element)
  }

  #uploadStep() {
    const area = uploadArea<Uploaded>({
      id: 'ETP_Step1',
      path: `${path}?action=new`,
      formats: documentFormats,
      needs: 'sid',
      done: (uploaded, file) => this.#take(uploaded, file),
    })
    return html`<div id="ETP_step_1"><h3>Документ для подписи</h3>${embed(area, this.#visit)}</div>`
  }

  /**
   * Conversion is offered for Word files, and the stamp where `#mayStamp` allows it. `live`
   * compares with the checkbox's real state, which the user's click has already changed, instead
   * of the value last rendered. The certificate element is the same one in each drawing, so the
   * choice in it is kept.
   */
  #signingStep(open: OpenDocument) {
    const tick = (name: 'topdf' | 'add_stamp' | 'master', label: string) => html`<div class="form-check">
      <input class="form-check-input" type="checkbox" id=${name} .checked=${live(this.#ticks[name])} @change=${() => this.#toggle(open, name)} />
      <label class="form-check-label" for=${name}>${label}</label>
    </div>`
    const { add_stamp } = this.#ticks
    return html`<div id="ETP_step_2">
      ${fileHeading(open.file.name, 'Другой файл', () => this.#startOver())}
      <div class="signing-columns">
        <div class="signing-options">
          ${['.doc', '.docx'].includes(open.uploaded.rz) ? tick('topdf', 'Преобразовать в PDF') : nothing}
          ${this.#mayStamp(open) ? tick('add_stamp', 'Добавить видимый штамп') : nothing}
          ${add_stamp ? this.#colorChoice() : nothing} ${tick('master', 'Усилить подпись на сервере')}
          ${this.#certificates.element}
          <button type="button" class="btn btn-primary" id="GetEtp" ?disabled=${this.#isSigning} @click=${() => this.#sign(open)}>
            <i class="fas ${this.#isSigning ? 'fa-spinner fa-spin' : 'fa-forward'}" aria-hidden="true"></i> Подписать
          </button>
        </div>
        ${add_stamp ? this.#pageView(open) : nothing}
      </div>
    </div>`
  }

  /**
   * A change is stored without a redraw: the radio button already shows it, and nothing else in
   * the view depends on the colour.
   */
  #colorChoice() {
    return html`<div role="radiogroup" aria-label="Цвет штампа">${Object.entries(colors).map(
      ([color, label]) => html`<label class="form-check form-check-inline">
        <input class="form-check-input" type="radio" name="stamp_color" value=${color} ?checked=${color === this.#color}
          @change=${() => {
            this.#color = color
          }} /> ${label}
      </label>`,
    )}</div>`
  }

  /**
   * Until the first picture is there, the loading state stands in for the page. The box is kept on
   * the picture object, so moving between pages loses no placement.
   */
  #pageView(open: OpenDocument) {
    const { pages = {}, activePage = 0 } = open
    const page = pages[activePage]
    if (!page?.picture) return loadingState
    const hasBox = Boolean(page.picture.box)
    return html`<div>
      <div class="page-bar EtpPageChange">
        <button type="button" class="btn btn-sm btn-warning" @click=${() => this.#toggleBox(page)}>
          <i class="fas ${hasBox ? 'fa-xmark' : 'fa-signature'}" aria-hidden="true"></i> ${hasBox ? 'Убрать штамп' : 'Поставить штамп'}
        </button>
        ${Object.keys(pages)
          .map(Number)
          .map((number) => pageButton(number, activePage, () => this.#showPage(open, number)))}
      </div>
      <div id="etpContent">${this.#editor.show(page.picture)}</div>
    </div>`
  }
}

/**
 * A page's picture is fetched once. If two requests overlap, `??=` keeps the first picture, on
 * which the user may already have placed a box.
 */
async function fetchPicture(id: string, number: number, page: DocumentPage): Promise<void> {
  if (page.picture) return
  const { width, height, data } = await post<{ width: number; height: number; data: string }>(
    path,
    {
      id,
      page: number,
      action: 'img',
    },
    longWork,
  )
  page.picture ??= { mw: Number(width), mh: Number(height), data }
}
