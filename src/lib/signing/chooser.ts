/*
 * Draws the dialog in which a user picks a signing certificate, and a second one with a
 * certificate's details. When the chooser is ready, `list` first checks the plug-in, then reads
 * the certificates, and redraws from one shared `listing` after each step. A click on a row puts
 * up the wait overlay and hands the certificate to `choose` in etp.ts, which stores it and runs
 * the `afterSelect` hook. Closing the dialog and lifting the overlay is left to that hook, so
 * nothing here does either.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import '../../assets/styles/forms/certificates.css'
import '../../assets/styles/icons.css'
import { type OutsideName, outside } from '../config.ts'
import { blockUI } from '../dialog/overlay.ts'
import { ask } from '../dialog/question.ts'
import type { AnyDialog } from '../form/dialog/dialog.ts'
import { dialogForm } from '../form/dialog/dialog-form.ts'
import { _sqlToDate } from '../text/dates.ts'
import { choose, etp } from './etp.ts'
import type { CertificateName } from './names.ts'
import { type Certificate, CryptoEDS } from './signatures.ts'

/**
 * While `status` is set it is shown instead of the table; once it is undefined the table appears.
 */
interface Listing {
  status?: TemplateResult
  certificates: Certificate[]
  /** Includes certificates that are not valid now. */
  all: boolean
}

const loading = html`<span class="spinner-border spinner-border-sm" aria-hidden="true"></span> Загрузка...`

/**
 * Without an address, `nothing` leaves the `href` out and the text is no longer clickable; an
 * empty `href` would open the current page again.
 */
const outsideLink = (name: OutsideName, text: string) =>
  html`<a href=${outside(name) || nothing} target="_blank" rel="noopener">${text}</a>`

export const pluginMissing = (
  linkText = 'КриптоПро ЭЦП Browser plug-in',
) => html`<h3>Не установлен КриптоПро ЭЦП Browser plug-in</h3>
  <p>Установить плагин можно по ссылке: ${outsideLink('signaturePluginPage', linkText)}</p>
  <p>
    Также для работы с ЭЦП необходимо установить криптопровайдер: ${outsideLink('vipnetPage', 'VipNet CPS')}
    или ${outsideLink('cryptoProPage', 'КриптоПро CPS')}
  </p>`

const unreadable = (failure: unknown) => html`<h3>Не удалось прочитать сертификаты</h3>
  <p>${failure instanceof Error ? failure.message : nothing}</p>`

/**
 * Both ends are exclusive. An unreadable date becomes 31 December 1899, so an unreadable `validTo`
 * makes the certificate count as expired, while an unreadable `validFrom` counts as long past.
 */
export function isValidNow({ validFrom, validTo }: Certificate, now = new Date()): boolean {
  return _sqlToDate(validFrom) < now && now < _sqlToDate(validTo)
}

const day = (text: string) => _sqlToDate(text).toLocaleDateString()

/**
 * Gives an empty text if both parts are missing; `row` and `lines` then leave the owner out.
 */
export const ownerOf = ({ sname, pname }: CertificateName) => [sname, pname].filter(Boolean).join(' ')

function row(certificate: Certificate, choose: (certificate: Certificate) => void) {
  const { subject, validFrom, validTo, serialNumber } = certificate
  const owner = ownerOf(subject)
  const [icon, color] = isValidNow(certificate)
    ? ['fa-circle-check', 'text-success']
    : ['fa-circle-xmark', 'text-danger']
  return html`<tr class=${serialNumber === etp.selectKey?.serialNumber ? 'table-active' : ''}>
    <td><i class="fas ${icon} ${color}" aria-hidden="true"></i></td>
    <td>
      <button type="button" class="certificate-choice" @click=${() => choose(certificate)}>
        <b>${subject.name}</b>
        ${owner ? html`<span title="Владелец"><i class="fas fa-user" aria-hidden="true"></i> <b>${owner}</b></span>` : nothing}
        <small class=${color}>Действует с ${day(validFrom)} по ${day(validTo)}</small>
      </button>
    </td>
    <td>
      <button
        type="button"
        class="btn btn-icon"
        title="Информация о сертификате"
        aria-label="Информация о сертификате"
        @click=${() => showCertificate(certificate)}
      ><i class="fas fa-circle-info" aria-hidden="true"></i></button>
    </td>
  </tr>`
}

/**
 * Everything drawn later goes through `draw`, so the state of one open chooser lives in `listing`
 * and is gone with it.
 */
async function list({ element, visit }: AnyDialog): Promise<void> {
  const listing: Listing = { status: loading, certificates: [], all: false }
  const part = (selector: string) => element.querySelector<HTMLElement>(selector)!

  // The overlay has to go up first, because `choose` starts the hook at once. The hook that
  // `withCertificate` sets lifts it again, whether the action succeeded or failed.
  function take(certificate: Certificate) {
    blockUI(part('.modal-content'))
    choose(certificate)
  }

  // Merges the change into `listing`, so `{ all: true }` keeps the certificates already read. A
  // key given as undefined overwrites too, which is how `{ status: undefined }` removes the
  // spinner.
  function draw(change: Partial<Listing> = {}) {
    const { status, certificates, all } = Object.assign(listing, change)
    const shown = certificates.filter((certificate) => all || isValidNow(certificate))
    render(
      html`<div id="CryptoStatus" role="status" ?hidden=${!status}>${status}</div>
        <table id="CryptoList" class="table table-hover" ?hidden=${Boolean(status)}>
          <thead><tr><th colspan="3">Выберите сертификат</th></tr></thead>
          <tbody>${shown.map((certificate) => row(certificate, take))}</tbody>
        </table>`,
      part('.certificates'),
    )
    // The button appears only while the filter hides something: with 5 certificates, 2 of them
    // expired, 3 < 5 shows it, and after the click 5 < 5 removes it.
    render(
      shown.length < certificates.length
        ? html`<button type="button" id="ToggleBadETP" class="btn btn-link" @click=${() => draw({ all: true })}>Показать все</button>`
        : nothing,
      part('.certificates-more'),
    )
  }

  draw()
  try {
    await visit.keep(CryptoEDS.init())
  } catch {
    // Any failure of `init` is shown as a missing plug-in, and the certificates are not asked for.
    return draw({ status: pluginMissing() })
  }
  // With both handlers in one `then`, the second covers only a failed reading, not an error thrown
  // while the list is drawn.
  await visit.keep(CryptoEDS.getCertificates()).then(
    (certificates) => draw({ status: undefined, certificates }),
    (failure) => draw({ status: unreadable(failure) }),
  )
}

/** Lets the user choose a certificate. The dialog stays open, under the wait overlay, while `act` uses it. */
export const chooser = dialogForm({
  area: 'auth',
  id: 'FormAuthETP',
  title: 'Выбор ЭЦП',
  container: 'MDWindow',
  forAll: true,
  submit: false,
  cancel: 'Отмена',
  // This empty block and the one in `buttons` are the places that `draw` fills; it finds them by
  // class, so the names must match its selectors.
  view: () => html`<div class="certificates"></div>`,
  buttons: () => html`<div class="certificates-more me-auto"></div>`,
  ready: list,
})

/**
 * Entries with an undefined or empty value are dropped, so no label stands without its text.
 */
const lines = (entries: [label: string, value?: string][]) =>
  entries
    .filter(([, value]) => value)
    .map(([label, value]) => html`<p class="certificate-line"><b>${label}:</b> ${value}</p>`)

export function showCertificate({ serialNumber, subject, issuer }: Certificate): void {
  ask({
    forAll: true,
    title: 'Информация об ЭП',
    text: html`<div class="text-start">
      ${lines([
        ['Серийный номер', serialNumber],
        ['Владелец', ownerOf(subject)],
        ['ИНН', subject.inn],
        ['СНИЛС', subject.snils],
        ['Название', subject.name],
        ['Email', subject.email],
        ['Должность', subject.post],
        ['Организация', subject.company],
        ['Регион', subject.region],
        ['Город', subject.city],
        ['Адрес', subject.address],
      ])}
      <p class="certificate-line"><b>Удостоверяющий центр:</b></p>
      ${lines([
        ['Название', issuer.name],
        ['Организация', issuer.company],
        ['Город', issuer.city],
        ['Адрес', issuer.address],
        ['Email', issuer.email],
        ['Регион', issuer.region],
      ])}
    </div>`,
  })
}
