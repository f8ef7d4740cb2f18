/*
 * Lets the user preview, tick and sign protocols with one certificate. The opened dialog gets a
 * `Signing`, which holds the entries, the previewed one and the counts of the current run, and
 * redraws the list from them. Submitting checks the ticks, finds a certificate, has the server
 * prepare all ticked documents and then signs them one after another. A signed entry leaves the
 * list, a failed one stays with its reason, and the counts decide whether the dialog closes.
 */
import { html, nothing, render } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { repeat } from 'lit-html/directives/repeat.js'
import { toast } from '#lib/dialog/notice.ts'
import { blockUI } from '#lib/dialog/overlay.ts'
import { progressIn } from '#lib/dialog/progress.ts'
import { tell } from '#lib/dialog/question.ts'
import type { AnyDialog } from '#lib/form/dialog/dialog.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import { serverJob } from '#lib/server/push/job.ts'
import { isSessionEnd, longWork, post } from '#lib/server/request.ts'
import { withCertificate } from '#lib/signing/etp.ts'
import type { Certificate } from '#lib/signing/signatures.ts'
import { fromDB } from '#lib/text/dates.ts'
import { protocols } from '../record.ts'
import { preview } from './preview.ts'
import type { Signable } from './signable.ts'
import { reasonOf, signOne } from './signature.ts'
import './signing.css'
import { phrase } from '#lib/text/phrase.ts'

interface Entry extends Signable {
  id: string
  isTicked: boolean
  /** Why the last run did not sign it. */
  failure?: string
}

/** Lets the user look through the protocols and sign them. `afterRun` follows every run, however it ended. */
export async function sign(
  chosen: Signable[],
  afterRun: () => unknown,
  closed?: () => unknown,
): Promise<void> {
  // A double click would leave a second dialog below the first.
  if (document.getElementById('ESignForm')) return
  // Filled in by `ready`, because `Signing` draws at once into elements of the dialog's view.
  let signing: Signing | undefined
  await openFor(
    {
      area: 'laboratory/protocols',
      id: 'ESignForm',
      title: 'Подписание протоколов ЭЦП',
      icon: 'fas fa-signature',
      size: 'xl',
      // `#draw` renders into the first element and the progress goes into the second, so redrawing
      // the list doesn't wipe the progress.
      view: () => html`<div class="signing"></div><div class="signing-progress" role="status"></div>`,
      buttons: () => html`<label class="form-check me-auto">
        <input class="form-check-input" type="checkbox" name="usucess" />Подтверждаю, что я просмотрел(а) все подписываемые документы
      </label>`,
      submit: 'Подписать',
      ready(dialog) {
        signing = new Signing(dialog, chosen, afterRun)
        if (closed) dialog.visit.onEnd(closed)
      },
      submitted: () => signing?.goSign(),
    },
    0,
  )
}

interface Preparation {
  id: string
  action?: 'working' | 'finish'
  /** How many documents are prepared, and that in percent. */
  ready?: number
  process?: number
}

const followPreparation = serverJob<Preparation, true>({
  command: 'lab_prot_prepare_for_sign',
  id: ({ id }) => id,
  // The message is a bare number, which `#signTicked` puts into its sentence: 3 of 7 reads
  // "Подготовлено 3 из 7". Numbers missing from a report count as 0.
  read: ({ action, ready = 0, process = 0 }) =>
    action === 'finish'
      ? { result: true }
      : {
          title: 'Подготовка протоколов',
          message: String(ready),
          percent: process,
        },
})

class Signing {
  readonly #dialog: AnyDialog
  readonly #afterRun: () => unknown
  readonly #preview: ReturnType<typeof preview>
  /**
   * Signing an entry replaces the array; ticks and failures are written into the entries
   * themselves, which are compared by identity.
   */
  #entries: Entry[]
  #previewed: Entry | undefined
  /**
   * Set only during a run. It keeps a second run from starting and tells `#interrupted` whether
   * there is anything to report.
   */
  #run: { count: number; suc: number; err: number } | undefined

  constructor(dialog: AnyDialog, chosen: Signable[], afterRun: () => unknown) {
    this.#dialog = dialog
    this.#afterRun = afterRun
    this.#preview = preview(dialog.visit)
    // Copies, so that ticks and failures don't get into the caller's objects. `signOne` and the
    // preview take the id as a string.
    this.#entries = chosen.map((protocol) => ({ ...protocol, id: String(protocol.id), isTicked: false }))
    dialog.visit.onEnd(() => this.#interrupted())
    this.#draw()
  }

  goSign() {
    if (!this.#entries.some(({ isTicked }) => isTicked))
      return tell('error', 'Ошибка!', 'Не выбраны протоколы для подписания')
    if (!this.#dialog.isTicked('usucess'))
      return tell(
        'error',
        'Вы не просмотрели документы?',
        'Необходимо подтвердить, что Вы просмотрели все подписываемые документы',
      )
    // The plug-in may take seconds to find the certificate; what was confirmed must not change meanwhile.
    const unblock = blockUI(this.#dialog.element.querySelector('.modal-content'))
    // The chooser closes as soon as the run has begun.
    return withCertificate(async (certificate) => void this.#signTicked(certificate), { auto: true }).finally(
      unblock,
    )
  }

  async #signTicked(certificate: Certificate): Promise<void> {
    const { visit, element } = this.#dialog
    const ticked = this.#entries.filter(({ isTicked }) => isTicked)
    // Finding the certificate takes time, so the dialog may have been closed or another run begun
    // since `goSign` made its checks.
    if (this.#run || !visit.alive || !ticked.length) return
    const run = { count: ticked.length, suc: 0, err: 0 }
    this.#run = run
    this.#draw()
    const progress = progressIn(element.querySelector('.signing-progress')!, 'Подготовка документов')
    const showPrepared = (ready: string) => progress.message(`Подготовлено ${ready} из ${run.count}`)
    try {
      showPrepared('0')
      const { session } = await post(
        `${protocols}/sign/prepare`,
        { list: ticked.map(({ id }) => id) },
        { visit, ...longWork },
      )
      // Signing starts only after the server has reported "finish"; until then its reports move
      // the same progress display.
      await followPreparation(session, { show: () => ({ ...progress, message: showPrepared }), visit })
      progress.title('Подписание документов')
      // `filter` has made a new array, so reversing it leaves the shown order alone, and entries
      // removed from `#entries` during the loop don't make it skip any.
      for (const entry of ticked.reverse()) {
        progress.message(`Подписано ${run.suc} из ${run.count}. Ошибок: ${run.err}`)
        // Counts the documents already dealt with: before the third of four, with one signed and
        // one failed, this is (1 + 1) * 100 / 4 = 50.
        progress.percent(((run.suc + run.err) * 100) / run.count)
        run[(await this.#signs(entry, certificate)) ? 'suc' : 'err']++
      }
    } finally {
      // Cleared before `#draw`, which takes the `is-signing` class from it, and before
      // `#finishSign` closes the dialog, which would otherwise be reported as an interruption.
      this.#run = undefined
      this.#draw()
      if (run.suc || run.err) this.#afterRun()
    }
    this.#finishSign(run)
  }

  async #signs(entry: Entry, certificate: Certificate): Promise<boolean> {
    try {
      await signOne(entry.id, certificate, this.#dialog.visit)
      this.#entries = this.#entries.filter((other) => other !== entry)
      this.#stopShowing(entry)
      return true
    } catch (failure) {
      // Thrown on to end the whole run; handled like other failures, it would only mark this entry
      // and the loop would go on. An entry that failed stays ticked, so the next submit tries it
      // again.
      if (isSessionEnd(failure)) throw failure
      entry.failure = reasonOf(failure)
      return false
    }
  }

  /**
   * The dialog closes only if all ticked protocols were signed, even when unticked ones remain in
   * the list. Otherwise it stays open, with the reasons at the entries.
   */
  #finishSign({ suc, err }: { suc: number; err: number }) {
    if (!suc) return tell('error', 'Ошибка', 'Протоколы не подписаны')
    if (err) return tell('warning', 'Внимание!', 'Подписаны не все протоколы')
    this.#dialog.close()
    return tell('success', 'Протокол(ы) подписан(ы)', 'Подпись отправлена на проверку')
  }

  /** Closing the dialog stops its run. */
  #interrupted(): void {
    if (!this.#run) return
    toast('warning', `Подписано ${this.#run.suc} из ${this.#run.count}`, 'Подписание прервано')
    this.#afterRun()
  }

  #tick(entries: Entry[], isTicked: boolean): void {
    for (const entry of entries) entry.isTicked = isTicked
    this.#draw()
  }

  #show(entry: Entry): void {
    // A click on the checkbox also bubbles up to the row, so ticking the entry already shown must
    // not load its document again.
    if (entry === this.#previewed) return
    this.#previewed = entry
    this.#draw()
    this.#preview.show(entry.id)
  }

  /** Clears the preview of a document that has been signed. */
  #stopShowing(entry: Entry): void {
    if (entry !== this.#previewed) return
    this.#previewed = undefined
    this.#preview.clear()
  }

  #draw(): void {
    const { element } = this.#dialog
    element.classList.toggle('is-signing', this.#run !== undefined)
    // The preview's element is the same node at each draw, so redrawing the list leaves the shown
    // document in place.
    render(
      html`<section>
          <h3>Предварительный просмотр:</h3>
          ${this.#preview.element}
        </section>
        <section>
          <h3>Протоколы на подпись</h3>
          <ul class="signing-list">
            ${repeat(
              this.#entries,
              ({ id }) => id,
              (entry) => this.#line(entry),
            )}
          </ul>
          <button type="button" class="btn btn-secondary btn-sm" @click=${() => this.#tick(this.#entries, true)}>Выбрать все</button>
          <button type="button" class="btn btn-secondary btn-sm" @click=${() => this.#tick(this.#entries, false)}>Отменить все</button>
        </section>`,
      element.querySelector<HTMLElement>('.signing')!,
    )
  }

  /**
   * `live` compares with the actual state of the box, which a click changes before lit-html hears
   * of it.
   */
  #line(entry: Entry) {
    const { id, prnum, pdate, address_txt, isTicked, failure } = entry
    const name = phrase`№${prnum} от ${fromDB(pdate)}`
    return html`<li id="sign_prot_${id}" title=${failure ?? nothing} aria-current=${entry === this.#previewed} @click=${() => this.#show(entry)}>
      <input class="form-check-input" type="checkbox" name="signid_${id}" value=${id} aria-label="Подписать ${name}"
        .checked=${live(isTicked)} @change=${() => this.#tick([entry], !isTicked)} />
      <button type="button">
        <b>${name}</b><small>${address_txt}</small>
        ${failure ? html`<small class="text-danger"><i class="fas fa-xmark" aria-hidden="true"></i> ${failure}</small>` : nothing}
      </button>
    </li>`
  }
}
