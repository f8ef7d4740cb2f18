/*
 * Opens a dialog that hands one or several instruments to an employee. The rows of instruments are
 * a custom form part: it starts with one row, and the button adds more, each with its own numbered
 * field. The employee is fixed by the caller through `handOver`, while the date and the choice
 * between free and all instruments narrow what each row offers.
 */
import { html, render } from 'lit-html'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import type { FormContext, Part } from '#lib/form/fields/part.ts'
import { drawParts, startParts } from '#lib/form/fields/section.ts'
import * as field from '#lib/form/fields.ts'
import type { Form } from '#lib/form/form.ts'
import { iconButton } from '#lib/page/panel.ts'
import { hint } from '../common.ts'
import { measuring } from '../record.ts'

const instrumentRows: Part = {
  draw: () => html`<div class="col-12">
    <div class="add-more-si"></div>
    <button type="button" class="btn btn-sm btn-secondary add-instrument"><i class="fas fa-plus" aria-hidden="true"></i> Еще прибор</button>
  </div>`,
  start(form, context) {
    // The drawn list is empty, so the first row is added here and the dialog opens ready to be
    // filled in.
    more(form, context)
    // Adding by button also opens the new row's select, which the first row does not do.
    form.visit.on(form.element.querySelector('.add-instrument')!, 'click', () =>
      form.open(more(form, context)),
    )
  },
}

/** Adds a row, and returns the name of its select. */
function more(form: Form, context: FormContext): string {
  const list = form.element.querySelector('.add-more-si')!
  const row = Object.assign(document.createElement('div'), { className: 'handover-row' })
  // Counts on from the last row, not from the number of rows, so names never clash. With rows 1, 2
  // and 3, removing row 2 makes the next one `mid_4`; counting rows would give a second `mid_3`.
  // An empty list starts at `mid_1`.
  row.dataset.number = String(Number(list.lastElementChild?.getAttribute('data-number') ?? 0) + 1)
  const name = `mid_${row.dataset.number}`
  // The search depends on the dialog's `dplace` and `limit` fields, so their names must match
  // those below.
  const parts = [
    field.lookup(name, 'Средство измерения:', {
      path: hint,
      input: 'list',
      by: { date: 'dplace', free: 'limit' },
      required: 'checked',
    }),
  ]
  // Removing the element takes its select out of the form too; the other rows keep their numbers.
  const remove = iconButton({ hint: 'Удалить', icon: 'fas fa-xmark text-danger', action: () => row.remove() })
  render(html`${drawParts(parts, context)}${remove}`, row)
  // The row joins the dialog before its parts start, because `startParts` is given only the form,
  // not the row, to find them by.
  list.append(row)
  startParts(parts, form, context)
  return name
}

const limits = [
  { value: '1', label: 'Только свободные' },
  { value: '0', label: 'Все' },
]

const handover = dialogForm({
  area: 'system/users',
  id: 'MeasuringAdd',
  title: 'Выдача средств измерения',
  add: `${measuring}/place/add`,
  submit: 'Выдать',
  fields: [
    field.date('dplace', 'Дата передачи', { width: 6, value: field.today, required: 'checked' }),
    field.radios('limit', 'Предлагать приборы', limits, { width: 6, value: '1' }),
    instrumentRows,
  ],
})

/** Hands one instrument or several to an employee. */
export const handOver = (employee: number, onSaved: () => unknown) =>
  handover.open(0, { locked: { dto: employee }, onSaved })
