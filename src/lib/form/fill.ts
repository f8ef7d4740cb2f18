import { keepChoice, listcat } from '../data/lists.ts'
import { pageInit } from '../marked.ts'
import { forgetToday } from '../page/today.ts'
import { sanitised } from '../text/sanitised.ts'
import { boxOf, chooseNothing } from '../widgets/select/select-box.ts'
import { textFor } from './stored-text.ts'
import { type Control, controlsNamed, isRecord, type Values } from './values.ts'

const notGiven = '- не указано -'

/** Puts a record into the fields of the same names. Filling triggers no change events. */
export function fillForm(form: ParentNode, values: object, titleField = ''): void {
  const record: Values = { ...values }
  listcat(form)
  for (const [name, value] of Object.entries(record)) {
    const controls = controlsNamed(form, name)
    for (const control of controls) fillControl(control, value, record, titleField)
    if (!controls.length) fillElsewhere(form, name, value)
  }
  pageInit(form)
}

function fillControl(control: Control, value: unknown, record: Values, titleField: string): void {
  const text = record[`${control.name}_txt`]
  if (control instanceof HTMLTextAreaElement) control.value = String(value ?? '')
  else if (control instanceof HTMLInputElement) fillInput(control, value, text)
  else if (control.multiple) chooseSeveral(control, value, titleField)
  else chooseOne(control, value, text)
}

/** An empty value leaves an input as it is. For numbers and choices 0 is a value. */
function fillInput(input: HTMLInputElement, value: unknown, text: unknown): void {
  const { type } = input
  if (type === 'file') return
  if (type === 'checkbox') input.checked = Number(value) > 0
  else if (!value && !(value === 0 && (isNumeric(input) || type === 'radio'))) forgetToday(input)
  else if (type === 'radio') input.checked = input.value === String(value)
  else input.value = textFor(input, String(input.dataset.txt !== undefined && text ? text : value))
}

const isNumeric = ({ type, inputMode }: HTMLInputElement) => type === 'number' || inputMode === 'decimal'

/** The option with a value. A missing one is added, so that the record keeps its value. */
export function optionFor(select: HTMLSelectElement, value: string, label: string): HTMLOptionElement {
  const found = [...select.options].find((option) => option.value === value)
  if (found) return found
  const made = new Option(label, value)
  select.prepend(made)
  return made
}

/** Shows the id when the name is missing, and nothing when there is no reference. */
export function chooseOne(select: HTMLSelectElement, value: unknown, label?: unknown): void {
  if (value === null || value === undefined || value === '') chooseNothing(select, notGiven)
  else optionFor(select, String(value), String(label || (Number(value) === 0 ? '' : value))).selected = true
  keepChoice(select)
  boxOf(select)?.show()
}

/** The chosen entries come as a record or a list, by key or id; each is a text or a record with a title. */
export const chosenIn = (value: unknown): [key: string, entry: unknown][] =>
  Array.isArray(value)
    ? value.map((entry, place) => [String(isRecord(entry) ? (entry.id ?? place) : entry), entry])
    : Object.entries(isRecord(value) ? value : {})

function chooseSeveral(select: HTMLSelectElement, value: unknown, titleField: string): void {
  for (const option of select.options) option.selected = false
  const titleOf = (entry: unknown) =>
    isRecord(entry) ? String(entry.title ?? entry[titleField] ?? '????') : String(entry)
  for (const [key, entry] of chosenIn(value)) optionFor(select, key, titleOf(entry)).selected = true
  keepChoice(select)
  boxOf(select)?.show()
}

/** A value without a field of its name may be a list of tick boxes, or a place where markup shows it. */
function fillElsewhere(form: ParentNode, name: string, value: unknown): void {
  const boxes = form.querySelectorAll<HTMLInputElement>(`[checkname="${CSS.escape(name)}"]`)
  if (isRecord(value) && boxes.length) {
    const listed = Object.values(value).map(String)
    for (const box of boxes) box.checked ||= listed.includes(box.value)
  } else
    for (const shown of form.querySelectorAll(`[data-name="${CSS.escape(name)}"]`))
      shown.replaceChildren(sanitised(value))
}

/** Shows a record's values in an information block, wherever its markup names them. */
export function fillInfo(block: ParentNode, record: Values): void {
  for (const [name, value] of Object.entries(record))
    for (const shown of block.querySelectorAll(`[nm="${CSS.escape(name)}"]`))
      shown.textContent = String(value ?? '')
}
