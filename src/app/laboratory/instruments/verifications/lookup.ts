/*
 * Searches the metrology registry for an instrument's verifications and lets a found row fill the
 * open verification dialog. The request leaves through the browser extension with `toExten`, and
 * the reply comes back separately: the `VerificationInform` handler passes it to `resultReceived`,
 * where `startLookup` has the dialog listening. As nothing ties a reply to its request, it is
 * matched by instrument id and year before it is drawn. The search draws into the `#ArshinSearch`
 * section, which must already be in the dialog when `startLookup` runs.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import { outside } from '#lib/config.ts'
import { codeIcon } from '#lib/data/codes.ts'
import type { ExtensionEvent } from '#lib/device/extension.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import type { Part } from '#lib/form/fields/part.ts'
import { extension, toExten } from '#lib/server/push/sync-extension.ts'
import { signal } from '#lib/signal.ts'
import { fromDB } from '#lib/text/dates.ts'
import { icon } from '#lib/text/icon.ts'
import { registryPage } from '../../links.ts'
import { typedOnCard } from '../card/fields.ts'
import type { Instrument } from '../record.ts'

/** A verification as the metrology registry has it. */
interface Found {
  verification_date: string
  valid_date?: string | null
  org_title?: string
  result_docnum?: string
  /** True when the instrument was found suitable. */
  applicability?: unknown
  /** The registry's id. */
  vri_id?: string
}

interface Result {
  /** The instrument that was asked about. */
  id: unknown
  found?: boolean
  /**
   * Compared as text, since a reply may hold a number while the search keeps its year as a string.
   */
  year: number | string
  rows?: Found[]
}

/**
 * Shared by the dialogs that listen, so a listener can also get replies meant for another
 * instrument and has to sort them out.
 */
const resultReceived = signal<Result>()

extension.VerificationInform = ({ result }: ExtensionEvent & { result?: Result }) =>
  result && resultReceived.tell(result)

/**
 * Undefined where the settings lack the registry's address, so callers check the result before
 * drawing a link.
 */
export const resultPage = (id: unknown) => registryPage('metrologyRegistry', 'fundmetrology/cm/results/', id)

/**
 * Stays hidden until `startLookup` draws into it, so a dialog without the search shows nothing
 * here.
 */
export const lookupPlace: Part = {
  draw: () => html`<section class="col-12" id="ArshinSearch" hidden></section>`,
}

/** Offers the search of the registry in a verification's dialog; for a new one it starts at once. */
export function startLookup(dialog: Dialog, instrument: Instrument): void {
  const znum = typedOnCard('znum')
  if (!znum) return
  // What the card holds goes before the record; `grsi` falls back to the record when the card has
  // none.
  const measuring = { ...instrument, znum, grsi: typedOnCard('grsi') || instrument.grsi }
  const place = dialog.element.querySelector<HTMLElement>('#ArshinSearch')!
  const thisYear = String(new Date().getFullYear())
  // The year last asked for. `found` compares replies with it: after a search for 2022 and then
  // one for 2023, a late reply for 2022 is dropped.
  let year = thisYear

  function show(rows: unknown): void {
    place.hidden = false
    render(html`${searchLine(year, thisYear, find)}${resultTable(rows)}`, place)
  }

  function find(asked: string): void {
    // An emptied year field means the current year.
    year = asked || thisYear
    if (!extension.id) return void render(withoutExtension(), place)
    show(wholeRow('fas fa-magnifying-glass fa-spin', 'Поиск ...'))
    toExten({ cmd: 'getVerification', params: { measuring, year } })
  }

  function found({ id, found, year: searched, rows = [] }: Result): void {
    if (id !== instrument.id || String(searched) !== year) return
    if (found) show(rows.map((row, index) => resultRow(row, index + 1, () => take(dialog, row))))
    else show(wholeRow('fas fa-triangle-exclamation text-warning', `Сведений за ${searched} год не найдено`))
  }

  resultReceived.on(found, dialog.visit)
  // Unhides the section and draws the search line without a table. `find` relies on this when the
  // extension is absent, because it then renders without `show`.
  show(undefined)
  if (dialog.isNew) find(year)
}

function take(dialog: Dialog, row: Found): void {
  const day = (text: Found['valid_date']) => fromDB(text, 'Y-m-d')
  const values = {
    nsvid: row.result_docnum,
    dver: day(row.verification_date),
    dend: day(row.valid_date),
    arshin: row.vri_id,
    lab: row.org_title,
  }
  // A missing value empties its field, so choosing a second row leaves nothing of the first one
  // behind.
  for (const [name, value] of Object.entries(values)) dialog.pick(name, value ?? '')
}

/** A change of the year is no edit of the verification, and Enter there doesn't save it. */
function searchLine(year: string, latest: string, find: (year: string) => void): TemplateResult {
  const changed = (event: Event & { target: HTMLInputElement }) => {
    event.stopPropagation()
    const { value } = event.target
    // After Enter has searched, `year` already equals the value, so a `change` on leaving the
    // field doesn't search again.
    if (event.type === 'change' && value !== year && event.target.reportValidity()) find(value)
  }
  const pressed = (event: KeyboardEvent & { target: HTMLInputElement }) => {
    if (event.key !== 'Enter') return
    event.preventDefault()
    // Unlike `changed`, Enter also repeats the search for the same year.
    if (event.target.reportValidity()) find(event.target.value)
  }
  // The button searches for `year`, not for the field's text: a year just typed has been taken
  // over by the `change` that fires when the field loses focus.
  return html`<div class="d-flex flex-wrap align-items-center gap-2 my-2">
    <label class="fw-semibold" for="FYearInp">Поверки во ФГИС АРШИН за год</label>
    <input
      class="form-control w-auto"
      id="FYearInp"
      name="fayear"
      type="number"
      min="2000"
      max=${latest}
      .value=${year}
      @input=${changed}
      @change=${changed}
      @keydown=${pressed}
    />
    <button type="button" class="btn btn-secondary" @click=${() => find(year)}>Найти</button>
  </div>`
}

/**
 * The last heading is empty and stands over the links. `wholeRow` spans as many columns as there
 * are headings, so a new column needs both a heading here and a cell in `resultRow`.
 */
const headings = ['№', 'Дата поверки', 'Поверитель', 'Свидетельство', 'Годность', '']

/**
 * Undefined means that nothing was searched yet and draws no table; an empty array is truthy and
 * still gets its headings.
 */
const resultTable = (rows: unknown) =>
  rows
    ? html`<div class="table-responsive"><table class="table table-hover table-stacked mb-0 found-verifications">
        <thead><tr>${headings.map((heading) => html`<th>${heading}</th>`)}</tr></thead>
        <tbody aria-live="polite">${rows}</tbody>
      </table></div>`
    : nothing

const wholeRow = (icon: string, text: string) =>
  html`<tr><td colspan=${headings.length} class="text-center"><i class=${icon} aria-hidden="true"></i> ${text}</td></tr>`

const suitable = { label: 'Пригоден', icon: 'fas fa-check', color: 'text-success' }
const unsuitable = { label: 'НЕ ПРИГОДЕН!', icon: 'fas fa-triangle-exclamation', color: 'text-danger' }

const arshinLink = (page: string) =>
  html`<a href=${page} target="_blank" rel="noopener" title="Открыть во ФГИС АРШИН" aria-label="Открыть во ФГИС АРШИН">
    ${icon('fas fa-arrow-up-right-from-square')}
  </a>`

const resultRow = (row: Found, number: number, take: () => void) => {
  const page = resultPage(row.vri_id)
  // The button with the date has no handler of its own: its click bubbles up to the row, which
  // lets the keyboard choose a row too. Anything but a strict `true` in `applicability` is shown
  // as unsuitable.
  return html`<tr title="Заполнить поля этими сведениями" @click=${take}>
    <td>${number}</td>
    <td><button type="button" class="btn btn-link p-0 align-baseline">${fromDB(row.verification_date)}</button></td>
    <td>${row.org_title}</td>
    <td>${row.result_docnum}</td>
    <td>${codeIcon(row.applicability === true ? suitable : unsuitable)}</td>
    <td>${page && arshinLink(page)}</td>
  </tr>`
}

function withoutExtension(): TemplateResult {
  // With `nothing` lit-html leaves the `href` attribute out, so without a configured address the
  // links lead nowhere.
  const store = outside('extensionStore') || nothing
  return html`<h3 class="form-section-title">
      <i class="fas fa-triangle-exclamation text-warning" aria-hidden="true"></i> Не установлено расширение Korvim Sync
    </h3>
    <p>
      Для установки расширения пройдите <a href=${store} target="_blank" rel="noopener">по ссылке</a> и нажмите
      <a class="btn btn-sm btn-secondary" href=${store} target="_blank" rel="noopener">Установить</a>
    </p>
    <p class="m-0">
      После установки
      <button type="button" class="btn btn-link p-0 align-baseline" @click=${() => location.reload()}>обновите эту страницу</button>
    </p>`
}
