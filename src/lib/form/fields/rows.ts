/*
 * Lets the user edit a list of records, each row being a small `Form` of its own inside the main
 * one. `startRows` holds the open rows in `shown`: the button adds blank ones, and a `filled`
 * event of the main form that brings the list replaces them all. Fields are drawn under cell
 * names, so column names are translated when a row is filled and translated back in `rowsOf`.
 */
import { html, render } from 'lit-html'
import { pageInit } from '../../marked.ts'
import { Form } from '../form.ts'
import { cellName, columnOf } from '../sending/rows.ts'
import { isRecord, type Values, valuesOf } from '../values.ts'
import { type FormContext, follow, type Part, type Rules } from './part.ts'
import { drawParts, type Parts, startParts } from './section.ts'

export interface RowsOptions extends Pick<Rules, 'only' | 'shown'> {
  /** The fields of one row; `cell` gives their names: `(cell) => [text(cell('name'), 'Название', { width: 6 })]`. */
  fields: (cell: (column: string) => string) => Parts
  /** Label of the button that adds a row. */
  add?: string
}

const partOf = (form: Form, name: string) => form.element.querySelector(`[data-rows="${CSS.escape(name)}"]`)!

/** Rows of the same fields, filled from a list of records and sent as `name[0][column]`. */
export const rows = (name: string, label: string, options: RowsOptions): Part => ({
  only: options.only,
  draw: () => html`<fieldset class="col-12" data-part=${name} data-rows=${name}>
    <legend class="form-label form-rows-label">${label}</legend>
    <ol class="form-rows"></ol>
    <button type="button" class="btn btn-sm btn-secondary form-rows-add">
      <i class="fas fa-plus" aria-hidden="true"></i> ${options.add ?? 'Добавить строку'}
    </button>
  </fieldset>`,
  start(form, context) {
    follow(form, `[data-rows="${CSS.escape(name)}"]`, options)
    startRows(form, context, name, options)
  },
})

/** The non-empty rows as records, for lists that are saved in another form. */
export const rowsOf = (form: Form, name: string): Values[] =>
  [...partOf(form, name).querySelectorAll('.form-row')]
    .map((row) => Object.entries(valuesOf(row)))
    .filter((cells) => cells.some(([, value]) => value !== false && String(value) !== ''))
    .map((cells) => Object.fromEntries(cells.map(([cell, value]) => [columnOf(cell), value])))

function startRows(form: Form, context: FormContext, name: string, { fields }: RowsOptions): void {
  const list = partOf(form, name).querySelector('.form-rows')!
  const addButton = partOf(form, name).querySelector<HTMLElement>('.form-rows-add')!
  const shown = new Set<Form>()
  let lastKey = 0

  function add(record?: Values): Form {
    // Keys only grow and aren't reused: if rows 1 to 3 exist and 2 is removed, the next is 4, so a
    // new row can't take the key of an open one.
    const key = ++lastKey
    const cell = (column: string) => cellName(name, key, column)
    const parts = fields(cell)
    // A row from a record counts as stored and a blank one as new, whatever the main form is, so
    // only blank rows get start values.
    const rowContext = { ...context, isNew: !record }
    const row = new Form(document.createElement('li'), form.visit.inner())
    row.element.className = 'form-row'
    render(
      html`${drawParts(parts, rowContext)}
        <button type="button" class="btn btn-secondary" title="Удалить строку" aria-label="Удалить строку" @click=${() => removeByUser(row)}>
          <i class="fas fa-trash text-danger" aria-hidden="true"></i>
        </button>`,
      row.element,
    )
    list.append(row.element)
    shown.add(row)
    // Set-up looks up the drawn fields, so it has to follow `render`.
    startParts(parts, row, rowContext)
    pageInit(row.element)
    if (record) row.fill(byCellNames(record, cell))
    return row
  }

  function remove(row: Form) {
    shown.delete(row)
    row.visit.end()
    row.element.remove()
  }

  function removeByUser(row: Form) {
    remove(row)
    // The pressed button has gone with its row, so the focus needs a new place; the event below
    // tells the form of a change that no field reports.
    addButton.focus()
    list.dispatchEvent(new Event('input', { bubbles: true }))
  }

  form.visit.on(addButton, 'click', () =>
    add().element.querySelector<HTMLElement>('input, select, textarea')?.focus(),
  )
  form.visit.on(form.element, 'filled', ({ detail }) => {
    const records = isRecord(detail) && detail[name]
    // A fill that doesn't bring this list leaves the rows alone.
    if (!isRecord(records)) return
    // `remove` takes entries out of the set during the loop, which `Set` allows.
    shown.forEach(remove)
    for (const record of Object.values(records).filter(isRecord)) add(record)
  })
  if (context.isNew) add()
}

/** The label of a choice must stay next to its value: `uid_txt` becomes `<cell of uid>_txt`. */
const byCellNames = (record: Values, cell: (column: string) => string): Values =>
  Object.fromEntries(
    Object.entries(record).map(([column, value]) => [
      column.endsWith('_txt') ? `${cell(column.replace(/_txt$/, ''))}_txt` : cell(column),
      value,
    ]),
  )
