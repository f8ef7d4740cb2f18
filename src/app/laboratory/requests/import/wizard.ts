/*
 * Runs the import page in three steps: upload a workbook, assign its columns, then look at the
 * preview and start. The Wizard shares one Mapping with ColumnsStep and redraws the whole page
 * from its own fields. A workbook, uploaded or handed over, enters through #take, which loads the
 * mapping and opens step 2. Submitting that step runs #check, which keeps the passed check with
 * its preview and opens step 3, whose submit runs #import.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import { counterpartyPage } from '#app/system/customers/public.ts'
import { data } from '#lib/data/settings.ts'
import { blockUI } from '#lib/dialog/overlay.ts'
import { overlayProgress } from '#lib/dialog/progress.ts'
import { dropZone, type Upload } from '#lib/form/attachments/drop-zone.ts'
import { ChangeTitle } from '#lib/page/header.ts'
import type { Page } from '#lib/page/page.ts'
import { longWork, post } from '#lib/server/request.ts'
import { holds } from '#lib/unsaved.ts'
import type { Visit } from '#lib/visit.ts'
import { lifts } from '../lifts.ts'
import { type LiftRequest, requestPage, requestsPath } from '../request.ts'
import { ColumnsStep } from './columns-step.ts'
import { fileStep } from './file-step.ts'
import './import.css'
import { runImport } from './job.ts'
import { previewTable } from './preview-step.ts'
import type { Check } from './rules/check.ts'
import { Mapping } from './rules/mapping.ts'
import type { Workbook } from './rules/workbook.ts'
import { importPath, takeOver, workbookUpload } from './upload.ts'
import { mayGoOn } from './verdict.ts'

export default {
  title: 'Иморт заявки',
  crumb: 'Импорт заявки',
  icon: 'fas fa-file-import',
  description: 'Подвзяка лифтов к заявке',
  actions: ({ params }) =>
    html`<a class="btn btn-secondary" href=${requestPage(params.id)} title="Вернуться к заявку">Назад</a>`,
  view: () => html`<div class="import-wizard"><div></div></div>`,
  enter(visit, page) {
    // The wizard starts before the request's details are asked for, so the upload doesn't wait for
    // them; the returned promise covers the heading alone.
    new Wizard(visit, page.querySelector<HTMLElement>('.import-wizard')!).start()
    return showRequest(visit)
  },
} satisfies Page

async function showRequest(visit: Visit): Promise<void> {
  const { res } = await post<{ res?: LiftRequest }>(
    `${requestsPath}/info`,
    { id: visit.params.id },
    { visit },
  )
  if (!res) return
  const { id, cid, cname, dsing_f = '' } = res
  ChangeTitle(
    {
      t: `Иморт заявки №${id}`,
      a: 'Импорт',
      d: html`Загрузка лифтов к заявке <a href=${counterpartyPage(cid)}>${cname}</a> от ${dsing_f}`,
      p: [
        { a: '#/laboratory/list', n: 'Журнал заявок' },
        { a: requestPage(id), n: `№ ${id}` },
      ],
    },
    visit,
  )
}

const steps = {
  1: { tab: 'загрузка файла', heading: 'Загрузка файла' },
  2: { tab: 'Назначение столбцов', heading: 'Назначение столбцов' },
  3: { tab: 'Проверка результатов', heading: 'Предварительный просмотр' },
}

type Step = keyof typeof steps

/** Upload, columns, preview. A step is open while what it shows is there. */
class Wizard {
  readonly #visit: Visit
  readonly #element: HTMLElement
  readonly #content: HTMLElement
  readonly #request: number
  readonly #mapping = new Mapping(data.sets.system?.SystemCity || 'г Москва')
  #columns?: ColumnsStep
  /**
   * Does nothing until start puts the drop zone's own function here. The template reads the field
   * at the click, so no redraw is needed after that.
   */
  #chooseFile = () => {}
  #step: Step = 1
  #upload?: Upload
  /** The check that the server would import by, with the preview of its mapping. */
  #passed?: { check: Check; preview: TemplateResult }
  #isBusy = false

  constructor(visit: Visit, element: HTMLElement) {
    this.#visit = visit
    this.#element = element
    this.#content = element.querySelector('div')!
    this.#request = Number(visit.params.id)
  }

  start(): void {
    // Must come first: the forms looked up below exist only after a draw.
    this.#draw()
    holds(this.#visit, () => this.#mapping.workbook !== undefined, 'rest')
    const form = (id: string) => this.#element.querySelector<HTMLFormElement>(`#${id}`)!
    this.#columns = new ColumnsStep(form('IMPStep2'), this.#mapping, this.#closePreview)
    const zone = {
      ...workbookUpload(this.#request, { taken: this.#take, lost: this.#lose }),
      multiple: true,
      draw: (upload: Upload) => {
        this.#upload = upload
        this.#draw()
      },
    }
    this.#chooseFile = dropZone(form('IMPStep1'), zone, this.#visit).choose
    // Comes after ColumnsStep is set, because #take draws that step and would silently skip it
    // otherwise.
    const handedOver = takeOver(this.#request)
    if (handedOver) this.#take(handedOver)
  }

  #take = (workbook: Workbook): void => {
    this.#mapping.load(workbook)
    this.#columns?.draw()
    this.#show(2)
  }

  /**
   * Without a workbook tab 2 closes, without a passed check tab 3 does, and a check still under
   * way finds its workbook gone and drops its result.
   */
  #lose = (file: File): void => {
    this.#upload = { file, state: 'failed', percent: 0 }
    this.#mapping.workbook = undefined
    this.#passed = undefined
    this.#show(1)
  }

  /** The server imports by the checked mapping, so any later change closes the preview. */
  #closePreview = (): void => {
    this.#passed = undefined
    this.#draw()
  }

  async #check(): Promise<void> {
    const mapping = this.#mapping
    // Read before the first await: fields builds a new object on each read, so the server gets the
    // mapping as it was at the submit.
    const { workbook, fields } = mapping
    // The server keeps the mapping that it was sent last, so an earlier preview no longer holds.
    this.#closePreview()
    const unblock = blockUI(this.#element)
    const options = { as: 'multipart', visit: this.#visit, ...longWork } as const
    const check = await post<Check>(`${importPath}/pre`, fields, options).finally(unblock)
    // Compares by identity, so even the same file uploaded again counts as another workbook.
    const isCurrent = () => mapping.workbook === workbook
    // Asked twice, as the workbook can change during the request and again while the user is
    // answering. The first test also spares the user problems of a file that is gone.
    if (!isCurrent() || !(await mayGoOn(check)) || !isCurrent()) return
    // The samples are read here once, so later draws show the mapping as it was at this moment.
    this.#passed = { check, preview: previewTable(mapping, check) }
    this.#show(3)
  }

  async #import(): Promise<void> {
    const check = this.#passed?.check
    // With no passed check, or no end of the job to tell, the wizard stays as it is.
    if (!check || !(await runImport(check, this.#request, overlayProgress(this.#element)))) return
    const page = requestPage(this.#request)
    // While the wizard is still open, its history entry is replaced, so Back doesn't lead to a
    // finished import. On the request's page already, the same address would load nothing, so the
    // lifts are reloaded; from elsewhere the user is taken there.
    if (this.#visit.alive) location.replace(page)
    else if (location.hash === page) lifts.reload()
    else location.assign(page)
  }

  /** One request of the wizard at a time. */
  #submits(work: () => Promise<void>) {
    return async (event: Event) => {
      // Comes before the busy test, or a second submit would be sent by the browser itself and
      // reload the page.
      event.preventDefault()
      if (this.#isBusy) return
      // The flag belongs to the wizard, not to one handler, so a check and an import exclude each
      // other even though each draw makes new handlers.
      this.#isBusy = true
      await work().finally(() => {
        this.#isBusy = false
      })
    }
  }

  #show(step: Step): void {
    this.#step = step
    this.#draw()
  }

  /**
   * Panes of hidden steps are rendered too, and lit-html updates them in place. The forms given to
   * ColumnsStep and the drop zone in start therefore stay the same elements through later draws.
   */
  #draw(): void {
    render(
      html`<ul class="nav nav-tabs" role="tablist">
          ${this.#tab(1, true)} ${this.#tab(2, this.#mapping.workbook !== undefined)}
          ${this.#tab(3, this.#passed !== undefined)}
        </ul>
        <div class="tab-content panel">
          ${this.#pane(1, html`<form id="IMPStep1">${fileStep(this.#upload, () => this.#chooseFile())}</form>`)}
          ${this.#pane(2, html`<form id="IMPStep2" @submit=${this.#submits(() => this.#check())}></form>`)}
          ${this.#pane(
            3,
            html`<form @submit=${this.#submits(() => this.#import())}>
              ${this.#passed?.preview ?? nothing}
              <div class="text-end"><button type="submit" class="btn btn-primary">Начать импорт</button></div>
            </form>`,
          )}
        </div>`,
      this.#content,
    )
  }

  #tab(step: Step, isOpen: boolean): TemplateResult {
    const isShown = step === this.#step
    const open = (event: Event) => {
      // Needed for a closed tab too: following the link's "#" would change the hash, by which the
      // pages are addressed.
      event.preventDefault()
      if (isOpen) this.#show(step)
    }
    return html`<li class=${isShown ? 'active' : ''} role="presentation">
      <a
        href="#"
        class="link ${isOpen ? '' : 'disabled'}"
        role="tab"
        aria-label="${step} ${steps[step].tab}"
        aria-selected=${isShown}
        aria-disabled=${!isOpen}
        @click=${open}
      ><span class="import-step">${step}</span> <span class="import-tab-text">${steps[step].tab}</span></a>
    </li>`
  }

  #pane(step: Step, content: TemplateResult): TemplateResult {
    return html`<div class="tab-pane panel-content ${step === this.#step ? 'active' : ''}" id="RI_step_${step}" role="tabpanel">
      <h3 class="import-heading">${steps[step].heading}</h3>
      ${content}
    </div>`
  }
}
