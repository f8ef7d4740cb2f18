import { html, nothing, type TemplateResult } from 'lit-html'
import './measurements.css'

type Heading = string | TemplateResult

export interface Column {
  heading: Heading
  /** The common heading above neighbours with the same group. */
  group?: string
  hint?: string
  /** The name of its cells on a phone, where each row is a card; by default the heading. */
  label?: string
  /** `number` and `name` head a row's card; a `wide` cell has a line of its own there. */
  kind?: 'number' | 'name' | 'wide'
}

interface MeasurementRow {
  did: string | number
  cells: unknown[]
  hidden?: boolean
}

interface MeasurementTable {
  name: string
  columns: Column[]
  rows: MeasurementRow[]
  /** Shown when there are no rows. */
  empty?: string
}

/** The browser's autofill reads all inputs of a form at every keystroke, so each row has a form of its own. */
export const rowForm = (table: string, did: MeasurementRow['did']) => `${table}-row-${did}`

const stay = (event: Event) => event.preventDefault()

export function measurementTable({ name, columns, rows, empty }: MeasurementTable) {
  const cell = (content: unknown, place: number) => {
    const { heading, label = typeof heading === 'string' ? heading : '', kind } = columns[place]!
    return html`<td class=${kind ?? nothing} data-label=${label}>${content}</td>`
  }
  return html`<div class="measurements" data-table=${name} @keydown=${moveOnEnter}>
    <table class="table">
      ${head(columns)}
      <tbody>
        ${rows.map(({ did, cells, hidden }) => html`<tr did=${did} ?hidden=${hidden}>${cells.map(cell)}</tr>`)}
        ${rows.every(({ hidden }) => hidden) ? html`<tr><td class="wide no-rows" colspan=${columns.length}>${empty}</td></tr>` : nothing}
      </tbody>
    </table>
    ${rows.map(({ did }) => html`<form id=${rowForm(name, did)} hidden @submit=${stay}></form>`)}
  </div>`
}

function head(columns: Column[]) {
  const grouped = columns.filter(({ group }) => group)
  const own = ({ heading, hint, kind, group }: Column) =>
    html`<th scope="col" class=${kind ?? nothing} title=${hint ?? nothing} rowspan=${group || !grouped.length ? 1 : 2}>${heading}</th>`
  const upper = (column: Column, place: number) => {
    const { group } = column
    if (!group) return own(column)
    if (columns[place - 1]?.group === group) return nothing
    return html`<th scope="colgroup" colspan=${grouped.filter((one) => one.group === group).length}>${group}</th>`
  }
  return html`<thead>
    <tr>${columns.map(upper)}</tr>
    ${grouped.length ? html`<tr>${grouped.map(own)}</tr>` : nothing}
  </thead>`
}

/** A phone's number pad has no Tab. */
function moveOnEnter(event: KeyboardEvent & { currentTarget: HTMLElement }): void {
  if (event.key !== 'Enter' || event.defaultPrevented || !(event.target instanceof HTMLInputElement)) return
  const inputs = [...event.currentTarget.querySelectorAll<HTMLInputElement>('tr:not([hidden]) input')]
  const next = inputs[inputs.indexOf(event.target) + (event.shiftKey ? -1 : 1)]
  next?.focus()
  next?.select()
}
