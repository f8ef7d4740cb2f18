/*
 * Opens a dialog that adds several lifts or intercoms to one house through a table of numbered
 * rows. The rows are kept as a list of bare objects, while the typed values live only in the
 * inputs. Adding or removing a row replaces the list and draws the table again, and each input's
 * name is made from its row's current number. The dialog sends the inputs along with the row
 * count.
 */
import './served.css'
import { html, nothing, render } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import type { AfterSave } from '#lib/form/dialog/definition.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import type { Part } from '#lib/form/fields/part.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { icon } from '#lib/text/icon.ts'
import type { DeskName } from '../desk.ts'
import type { House } from './record.ts'

interface BulkAdd {
  desk: DeskName
  id: string
  title: string
  path: string
  /** What each row has after its entrance: field → heading. */
  columns: Record<string, string>
  /** Offers to add many rows at once. */
  hasCount?: boolean
  saved: AfterSave<object>
}

const firstRows = 4

/** Returns the function that opens the dialog for several lifts or intercoms; without a house the user chooses one. */
export function bulkAdd({ desk, id, title, path, saved, ...table }: BulkAdd) {
  const form = dialogForm({
    area: desk,
    id,
    title,
    icon: 'fas fa-plus',
    size: 'lg',
    add: path,
    isLongWork: true,
    fields: [
      field.lookup('address', 'Адрес', { path: `${desk}/helper`, input: 'addresses', required: true }),
      numberedRows(table),
    ],
    saved,
  })
  // With a house given, the address is filled in and locked; otherwise the required look-up field
  // is left to the user.
  return (house?: House) =>
    form.open(
      0,
      house ? { locked: { address: house.id, address_txt: house.name } } : { presets: { address: '' } },
    )
}

/**
 * Drawing leaves an empty container, and the start step fills it, since the rows need an element
 * to be rendered into repeatedly.
 */
const numberedRows = (table: Pick<BulkAdd, 'columns' | 'hasCount'>): Part => ({
  draw: () => html`<div class="col-12 numbered-rows"></div>`,
  start: (form) => startRows(form, table),
})

function startRows(form: Form, { columns, hasCount }: Pick<BulkAdd, 'columns' | 'hasCount'>): void {
  const element = form.element.querySelector<HTMLElement>('.numbered-rows')!
  // The entrance is the first column of each table; the caller's columns follow in the order of
  // their keys.
  const cells = Object.entries({ front: 'Подъезд', ...columns })
  // The keys of the rows: what was typed stays with its row when the numbers change.
  let rows: object[] = []

  function addElv(count: number): void {
    // Each row must be an object of its own. One shared object would give repeated keys in the
    // table, and removing one row would remove all that share it.
    rows = [...rows, ...Array.from({ length: count }, () => ({}))]
    draw()
  }

  function addAndFocus(count: number): void {
    addElv(count)
    // Focuses the entrance of the first added row. Adding 3 rows to 4 makes 7, and 7 - 3 + 1 = 5.
    // The render has finished by then, so the input exists.
    form.focus(`front[${rows.length - count + 1}]`)
  }

  function addElCount(): void {
    const count = Math.trunc(Number(element.querySelector<HTMLInputElement>('#addElevatorCount')?.value))
    // Accepts 1 to 99 and falls back to one row otherwise: "2.7" adds 2, while "100", "abc" and an
    // empty input each add 1.
    addAndFocus(count > 0 && count < 100 ? count : 1)
  }

  function removeElv(row: object): void {
    // The rows after it move up a number. After removing row 2 of 4, the old row 3 sends its
    // values as front[2], so the numbers stay without gaps.
    rows = rows.filter((one) => one !== row)
    draw()
    // The button just clicked has gone with its row, so the focus moves to one that is always
    // there instead of being lost.
    element.querySelector<HTMLElement>('.add-row')?.focus()
  }

  function enterAdds(event: KeyboardEvent): void {
    if (event.key !== 'Enter') return
    // Keeps Enter from submitting the form around the input before the rows are there.
    event.preventDefault()
    addElCount()
  }

  // The visible inputs have no value binding, so drawing again changes their names and labels but
  // leaves the typed text alone.
  const line = (row: object, n: number) => html`<tr>
    <th scope="row">${n}<input type="hidden" name="ins[${n}]" .value=${String(n)} /></th>
    ${cells.map(
      ([name, heading]) =>
        html`<td><input
          class="form-control"
          type=${name === 'front' ? 'number' : 'text'}
          name="${name}[${n}]"
          aria-label="${heading}, строка ${n}"
          autocomplete="off"
        /></td>`,
    )}
    <td><button
      type="button"
      class="btn btn-sm btn-danger"
      title="Удалить строку"
      aria-label="Удалить строку ${n}"
      @click=${() => removeElv(row)}
    >${icon('fas fa-xmark')}</button></td>
  </tr>`

  const counter = html`<div class="input-group input-group-sm">
    <input
      class="form-control"
      id="addElevatorCount"
      inputmode="numeric"
      aria-label="Сколько строк добавить"
      placeholder="Сколько"
      autocomplete="off"
      @keydown=${enterAdds}
    />
    <button type="button" class="btn btn-secondary" @click=${addElCount}>Добавить строки</button>
  </div>`

  // Keyed by the row objects, repeat keeps each row's elements with it. Keyed by position, a
  // removal would take away the last row's inputs and shift the typed text.
  const draw = () =>
    render(
      html`<input type="hidden" name="elvs" .value=${String(rows.length)} />
        <table>
          <thead><tr><th>№</th>${cells.map(([, heading]) => html`<th>${heading}</th>`)}<td></td></tr></thead>
          <tbody>${repeat(
            rows,
            (row) => row,
            (row, place) => line(row, place + 1),
          )}</tbody>
        </table>
        <div class="numbered-rows-tools">
          <button type="button" class="btn btn-sm btn-secondary add-row" @click=${() => addAndFocus(1)}>${icon('fas fa-circle-plus')} Еще</button>
          ${hasCount ? counter : nothing}
        </div>`,
      element,
    )

  // Has to stay at the end: it draws at once, and line, counter and draw are constants that can't
  // be used before their definitions have run.
  addElv(firstRows)
}
