/*
 * Finds the user's certificates through the plug-in and lets one be chosen. `start` checks the
 * plug-in, loads and filters the list, and renders either a message or a searchable select into
 * `element`. The select's values are positions in `#offered`, which is how `chosen` gets back from
 * the page to the certificate.
 */
import { html, nothing, render } from 'lit-html'
import { outside } from '#lib/config.ts'
import { isValidNow, ownerOf, pluginMissing } from '#lib/signing/chooser.ts'
import { type Certificate, CryptoEDS } from '#lib/signing/signatures.ts'
import { _sqlToDate } from '#lib/text/dates.ts'
import type { Visit } from '#lib/visit.ts'
import { selectBox } from '#lib/widgets/select/select-box.ts'

/** Longer ones are service certificates of the system, not people's. */
const maxValidity = 40 * 365 * 24 * 60 * 60 * 1000

/**
 * The limit is 14,600 days: a certificate for one year passes, one for fifty years is left out.
 */
const isPersonal = ({ validFrom, validTo }: Certificate) =>
  _sqlToDate(validTo).getTime() - _sqlToDate(validFrom).getTime() <= maxValidity

const day = (text: string) => _sqlToDate(text).toLocaleDateString()

/**
 * `index` must be the position in the filtered list, since `chosen` looks it up there. The owner
 * is left out where it would only repeat the title.
 */
function entryOf(certificate: Certificate, index: number) {
  const { subject, validFrom, validTo } = certificate
  const title = subject.name ?? ''
  const owner = ownerOf(subject) === title ? '' : ownerOf(subject)
  return {
    value: String(index),
    title,
    searched: `${owner} ${title}`.toLowerCase(),
    look: html`<b>${title}</b>
      ${owner ? html`<b class="d-block"><i class="fas fa-user" aria-hidden="true"></i> ${owner}</b>` : nothing}
      <small class="d-block ${isValidNow(certificate) ? 'text-success' : 'text-danger'}">
        Действует с ${day(validFrom)} по ${day(validTo)}
      </small>`,
  }
}

/** The choice among the user's certificates; it asks the plug-in when it is first opened. */
export class CertificateChoice {
  readonly element = Object.assign(document.createElement('div'), { id: 'signList' })
  #offered: Certificate[] = []
  #isStarted = false

  /**
   * Before the select exists the index is NaN, which finds nothing and gives undefined.
   */
  get chosen(): Certificate | undefined {
    return this.#offered[Number(this.element.querySelector('select')?.value)]
  }

  async start(visit: Visit): Promise<void> {
    if (this.#isStarted) return
    // Set before the first wait, so a second call during the search does not start another one.
    this.#isStarted = true
    const { element } = this
    render(html`<p id="CryptoStatus" role="status">Ищем сертификаты...</p>`, element)
    try {
      await visit.keep(CryptoEDS.init())
    } catch {
      return void render(pluginMissing(outside('signaturePluginPage') || undefined), element)
    }
    // A failed listing counts as an empty one and ends in the same message.
    this.#offered = (await visit.keep(CryptoEDS.getCertificates()).catch(() => [])).filter(isPersonal)
    if (!this.#offered.length)
      return void render(html`<p class="text-danger">Сертификаты не найдены</p>`, element)
    const entries = this.#offered.map(entryOf)
    render(
      html`<label class="form-label" for="etp_sign_list">Сертификат</label>
        <select class="form-select" id="etp_sign_list">
          ${entries.map(({ value, title }) => html`<option value=${value}>${title}</option>`)}
        </select>`,
      element,
    )
    // Both sides are in lower case, so the search ignores case and matches any part of the owner
    // or title.
    selectBox(element.querySelector('select')!, {
      find: (text) => ({ entries: entries.filter(({ searched }) => searched.includes(text.toLowerCase())) }),
    })
  }
}
