/*
 * Adds a variable number of conditions on a lift's parameters to a form. `draw` leaves an empty
 * list and a place for the button; `start` puts the menu there and waits for `filled`. A choice
 * from the menu and a stored condition both end in `add`, which builds the row as a small form
 * with a visit of its own inside the outer form.
 */
import { html, render } from 'lit-html'
import type { Choice } from '#lib/data/settings.ts'
import type { FormContext, Part } from '#lib/form/fields/part.ts'
import { drawParts, type Parts, startParts } from '#lib/form/fields/section.ts'
import * as field from '#lib/form/fields.ts'
import { Form } from '#lib/form/form.ts'
import { isRecord, type Values } from '#lib/form/values.ts'
import { pageInit } from '#lib/marked.ts'
import { iconButton } from '#lib/page/panel.ts'
import { menuButton } from '#lib/widgets/popup-menu.ts'
import './documents.css'

interface Parameter {
  label: string
  max?: number
  decimals?: number
  choices?: Choice[]
}

/**
 * Values start at 1, so `numbered('Больше', 'Меньше')` gives '1' and '2' and leaves 0 free for
 * `equal`.
 */
const numbered = (...labels: string[]) => labels.map((label, place) => ({ value: String(place + 1), label }))

const parameters: Record<string, Parameter> = {
  speed: { label: 'Скорость', max: 10, decimals: 2 },
  gp: { label: 'Грузоподъемность', max: 10_000, decimals: 0 },
  stops: { label: 'Остановок', max: 200, decimals: 0 },
  mr: { label: 'МП', choices: numbered('Без МП', 'Верхнее', 'Нижнее', 'Нижнее боковое') },
}

const equal = 0
const relations = numbered('Больше', 'Меньше')

/** Rows that compare a parameter of the lift with a value; they are sent as `n_other[k][f]`, `[r]` and `[val]`. */
export const extraConditions: Part = {
  draw: () => html`<div class="col-12"><div id="MoreFilter"></div><div class="add-condition"></div></div>`,
  start(form, context) {
    const offered = Object.entries(parameters).map(([f, { label }]) => ({
      name: label,
      // A new row takes the focus at its input; the optional call covers a row that has no such
      // element.
      action: () => add(form, context, { f }).element.querySelector<HTMLElement>('[inputmode]')?.focus(),
    }))
    render(
      menuButton({ label: 'Еще условие', icon: 'fas fa-plus', look: 'btn-sm btn-secondary' }, offered),
      form.element.querySelector<HTMLElement>('.add-condition')!,
    )
    // A record without `n_other`, or with something other than a record in it, adds no rows.
    form.visit.on(form.element, 'filled', ({ detail }) => {
      const stored = isRecord(detail) && detail.n_other
      if (isRecord(stored)) for (const one of Object.values(stored).filter(isRecord)) add(form, context, one)
    })
  },
}

function add(form: Form, context: FormContext, { f, r, val }: Values): Form {
  const list = form.element.querySelector<HTMLElement>('#MoreFilter')!
  // Counts on from the last row's number, not from the number of rows. With rows 0, 1 and 2 and
  // the middle one removed, the next is 3, where a count would give 2 and clash with a name in
  // use. An empty list starts at -1 + 1 = 0.
  const number = Number(list.lastElementChild?.getAttribute('data-number') ?? -1) + 1
  const cell = (member: string) => `n_other[${number}][${member}]`
  // A parameter that is not offered here is shown by its key, so that a save keeps it.
  const parameter = parameters[String(f)] ?? { label: String(f) }
  const parts = [field.hidden(cell('f'), String(f)), ...fieldsOf(parameter, cell)]
  const place = { ...context, isNew: true }
  // The inner visit lets `remove` end what belongs to this row while the outer form's visit goes
  // on.
  const row = new Form(document.createElement('div'), form.visit.inner())

  function remove(): void {
    row.visit.end()
    row.element.remove()
    // Sent from the list because the row is already detached, so an event from it would no longer
    // bubble up to the outer form.
    list.dispatchEvent(new Event('input', { bubbles: true }))
  }

  row.element.className = 'extra-condition'
  row.element.dataset.number = String(number)
  render(
    html`${iconButton({ hint: 'Удалить условие', icon: 'fas fa-xmark text-danger', action: remove })}
      <span>${parameter.label}</span>${drawParts(parts, place)}`,
    row.element,
  )
  list.append(row.element)
  // The fields are drawn with empty labels, so the parameter's label is given to them for screen
  // readers.
  for (const name of [cell('r'), cell('val')]) row.field(name)!.ariaLabel = parameter.label
  startParts(parts, row, place)
  pageInit(row.element)
  if (!parameter.choices) limitDigits(row, cell('val'), parameter)
  // A row from the menu has no `val` and keeps its defaults. For a stored one, a missing relation
  // is read as `equal`.
  if (val !== undefined)
    row.fill({
      [cell('r')]: String(r ?? equal),
      [`${cell('r')}_txt`]: 'Равно',
      [cell('val')]: val,
      [`${cell('val')}_txt`]: val,
    })
  return row
}

/**
 * A parameter with choices can only be equal to one of them, so its relation is a hidden constant;
 * a number gets a choice of relation and an upper bound.
 */
const fieldsOf = ({ choices, max }: Parameter, cell: (member: string) => string): Parts =>
  choices
    ? [field.hidden(cell('r'), equal), field.select(cell('val'), '', choices, { value: 1 })]
    : [
        field.select(cell('r'), '', relations, { width: 6, value: 1 }),
        field.number(cell('val'), '', { width: 6, max, required: 'checked' }),
      ]

function limitDigits(row: Form, name: string, { decimals }: Parameter): void {
  // Tested against undefined because 0 is a real limit, meaning whole numbers; a parameter that is
  // not offered has none.
  if (decimals === undefined) return
  const input = row.field<HTMLInputElement>(name)!
  // Zeros past the limit are accepted: with 2 decimals 1.25 and 1.2500 match but 1.255 does not,
  // and with 0 decimals 5.00 matches but 5.5 does not.
  input.pattern = String.raw`-?\d*(\.\d{0,${decimals}}0*)?`
  input.title = decimals ? `Не больше ${decimals} знаков после запятой` : 'Целое число'
}
