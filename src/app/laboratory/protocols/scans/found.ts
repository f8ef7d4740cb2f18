import { html, nothing } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { emptyState } from '#lib/page/states.ts'
import { fromDB } from '#lib/text/dates.ts'
import { protocolPage } from '../journal/row.ts'

/** A document that the server has found in a package. */
interface Found {
  /** Its first and last page, and how many it has. */
  start: number
  end: number
  count: number
  /** Its protocol. */
  id: number | string
  prnum?: string
  pdate?: string
  address_txt?: string
  sip_txt?: string
  /** False while the protocol has no scan of this kind. */
  scan?: unknown
}

export interface ImportResult {
  res?: Record<string, Found>
  /** The usual number of pages; a document with another may have been split wrongly. */
  round?: number
}

export interface FoundRow extends Found {
  key: string
  isUsual: boolean
  isTicked: boolean
  isAttached: boolean
}

export const foundRows = ({ res, round }: ImportResult): FoundRow[] =>
  Object.entries(res ?? {}).map(([key, found]) => ({
    ...found,
    key,
    isUsual: Number(found.count) === Number(round),
    isTicked: !found.scan,
    isAttached: false,
  }))

const pagesOf = ({ start, end }: Found) => `${start} - ${end}`

/** The pages of the ticked documents by their keys, as the server takes them. */
export const tickedPages = (rows: FoundRow[]) =>
  Object.fromEntries(
    rows.filter((row) => row.isTicked && !row.isAttached).map((row) => [row.key, pagesOf(row)]),
  )

export const foundTable = (rows: FoundRow[], flip: (row: FoundRow) => void) =>
  rows.length
    ? html`<div class="scan-import-found"><table class="table">
        <thead><tr><th>#</th><th></th><th>Страницы</th><th>№ Протокола / адрес</th><th>Специалист</th></tr></thead>
        <tbody>${rows.map((row, place) => line(row, place, flip))}</tbody>
      </table></div>`
    : emptyState('В файле не найдено ни одного документа с QR кодом')

function line(row: FoundRow, place: number, flip: (row: FoundRow) => void) {
  const { key, count, prnum, pdate, address_txt, sip_txt, scan, isUsual, isTicked, isAttached } = row
  const mark = (icon: string, hint: string) =>
    html`<i class="fas ${icon}" role="img" title=${hint} aria-label=${hint}></i>`
  return html`<tr title=${isAttached ? 'Успешно загружено' : nothing}>
    <td>${place + 1}</td>
    <td>
      ${
        isAttached
          ? mark('fa-check text-success opacity-75', 'Успешно загружено')
          : html`<input class="form-check-input ${isUsual ? '' : 'is-invalid'}" type="checkbox" name="reslist[${key}]" value=${pagesOf(row)}
              aria-label="Страницы ${pagesOf(row)}" .checked=${live(isTicked)} @change=${() => flip(row)} />`
      }
    </td>
    <td class="text-nowrap ${isUsual ? 'text-success' : 'text-danger'}">
      (${count}): ${pagesOf(row)} ${isUsual ? nothing : mark('fa-triangle-exclamation', 'Необычное количество страниц')}
    </td>
    <td>
      ${scan ? mark('fa-print text-danger', 'Скан уже загружен') : nothing}
      <a href=${protocolPage(row)} target="_blank">${prnum} от ${fromDB(pdate ?? '')}</a>
      <small class="d-block">${address_txt}</small>
    </td>
    <td>${sip_txt}</td>
  </tr>`
}
