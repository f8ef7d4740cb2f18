import { boxOf, chooseNothing } from '../widgets/select/select-box.ts'
import type { Form } from './form.ts'
import { isLocked } from './lock.ts'
import { type Control, controlsOf, isMarkable } from './values.ts'

const buttons = ['button', 'submit', 'reset', 'image']

export function clear(control: Control): void {
  if (isLocked(control)) return
  if (control instanceof HTMLSelectElement) {
    if (control.multiple) for (const option of control.options) option.selected = false
    else chooseNothing(control)
    boxOf(control)?.show()
  } else if (control.type === 'checkbox' || control.type === 'radio')
    (control as HTMLInputElement).checked = false
  else if (!buttons.includes(control.type)) control.value = ''
}

/** Empties a form, hidden fields and files included. Boxes and radio buttons are unticked and keep their values. */
export function clearFields(form: Element, spared: (control: Control) => boolean = () => false): void {
  for (const control of controlsOf(form)) if (!spared(control)) clear(control)
  form.dispatchEvent(new CustomEvent('filled', { detail: { ufiles: [] } }))
}

const typedInto = ['text', 'number', 'textarea']

/** For the next record of the same kind: clears typed texts and files, and keeps dates and choices. */
export const clearTyped = ({ element }: Form) =>
  clearFields(element, (control) => !typedInto.includes(control.type))

/** For the next record: clears everything but ticks and choices. */
export const clearInputs = ({ element }: Form) =>
  clearFields(element, (control) => control instanceof HTMLSelectElement || isMarkable(control))
