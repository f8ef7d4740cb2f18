/*
 * Draws the table of a category's pages, or an invitation to write the first one when there are
 * none. It keeps no state: the list and the action of the button come from the caller. The header
 * and the rows both walk the same list of counters, which keeps their cells in line.
 */
import { html, type TemplateResult } from 'lit-html'
import { fromDB } from '#lib/text/dates.ts'
import { type SectionKey, sections } from './sections.ts'

interface PageRow {
  id: number
  title: string
  user_txt?: string
  edate?: string | null
  seen: number
  thank: number
  nothelp: number
}

export interface PageList {
  rows?: PageRow[]
  records?: number
}

/**
 * The order here is the order of the columns. An entry more or less also changes the colspan of
 * the empty row, now 5: the icon, the title and these three. The literal types from as const let
 * page[field] be checked against PageRow.
 */
const counters = [
  { field: 'seen', name: 'Просмотров', icon: 'fa-eye' },
  { field: 'thank', name: 'Полезно', icon: 'fa-thumbs-up' },
  { field: 'nothelp', name: 'Бесполезно', icon: 'fa-thumbs-down' },
] as const

/**
 * Null, undefined or text of another length gives an empty string and never reaches fromDB.
 */
const changedAt = (edate?: string | null) => (edate?.length === 19 ? fromDB(edate, 'd.m.Y в H:i') : '')

const pageRow = (key: SectionKey, page: PageRow) => html`<tr>
  <td><i class="fas fa-file-lines text-secondary" aria-hidden="true"></i></td>
  <td>
    <a class="stretched-link" href="#/${sections[key].path}/page/${page.id}">${page.title || 'Без названия'}</a>
    <small class="d-block fst-italic text-body-secondary">
      <i class="fas fa-pen" aria-hidden="true"></i> ${page.user_txt}, ${changedAt(page.edate)}
    </small>
  </td>
  ${counters.map(({ field }) => html`<td>${page[field]}</td>`)}
</tr>`

export const invitation = (text: string, button: string, act: () => unknown) => html`<div class="help-prompt">
  <p>${text} <i class="fas fa-face-frown" aria-hidden="true"></i></p>
  <button type="button" class="btn btn-secondary" @click=${act}>${button}</button>
</div>`

/**
 * The heading prefers the server's total: 25 rows with records at 40 show 40, and without records
 * 25. With no rows it shows 0, whatever records says.
 */
export function pageTable(key: SectionKey, list: PageList, startPage: () => unknown): TemplateResult {
  const { pagesHeading, firstPage } = sections[key]
  const rows = list.rows ?? []
  return html`<table class="table help-pages ${rows.length ? 'table-hover' : ''}" id="TabPageList-${key}">
    <thead>
      <tr>
        <td></td>
        <th scope="col">${pagesHeading} (${rows.length ? (list.records ?? rows.length) : 0})</th>
        ${counters.map(
          ({ name, icon }) =>
            html`<th scope="col" title=${name}><i class="fas ${icon}" role="img" aria-label=${name}></i></th>`,
        )}
      </tr>
    </thead>
    <tbody>
      ${
        rows.length
          ? rows.map((page) => pageRow(key, page))
          : html`<tr><td colspan="5">${invitation('Эта категория еще пустая', firstPage, startPage)}</td></tr>`
      }
    </tbody>
  </table>`
}
