/*
 * Builds a grid column whose cells link to a protocol's page in the registry, for viewing or for
 * editing.
 */
import { html } from 'lit-html'
import * as column from '#lib/grid/columns.ts'
import type { Row } from '#lib/server/request.ts'
import { registryPage } from '../../links.ts'

const pages = {
  view: { heading: 'Просмотр', icon: 'fas fa-eye', width: 115 },
  edit: { heading: 'Редактировать', icon: 'fas fa-pen', width: 145 },
}

/** Links to a protocol's page in the registry; `field` holds its id there. */
export function registryLink<R extends Row>(page: keyof typeof pages, field: string): column.Column<R> {
  const { heading, icon, width } = pages[page]
  return column.text<R>(field, heading, {
    width,
    filter: 'none',
    sortable: false,
    cell(row) {
      // An id that is missing, zero, negative or not a number gives false, and the cell stays
      // empty, as it does when registryPage returns no address.
      const base = Number(row[field]) > 0 && registryPage('accreditationRegistry', `rpi/${page}/`, row[field])
      if (!base) return ''
      return html`<a href="${base}/requisites" target="_blank" rel="noopener"><i class=${icon} aria-hidden="true"></i> ${heading}</a>`
    },
  })
}
