import { chosenIn } from './fill.ts'
import type { Form } from './form.ts'
import { textFor } from './stored-text.ts'
import { type Control, isTickBox } from './values.ts'

/**
 * Makes a stored value and a field's text comparable: empty values come as 0, null or '', line ends differ, and dates
 * may have a time.
 */
function textIn(control: Control, value: unknown): string {
  if (isTickBox(control)) return String(Number(value) > 0)
  if (control instanceof HTMLSelectElement && control.multiple)
    return String(
      chosenIn(value)
        .map(([key]) => key)
        .sort(),
    )
  const text = String(value || '').replaceAll('\r\n', '\n')
  if (!(control instanceof HTMLInputElement)) return text.trim() || '0'
  const probe = control.cloneNode() as HTMLInputElement
  probe.value = textFor(control, text)
  return probe.value || '0'
}

/** Whether sending the form would undo a change that was stored after the form had been filled. */
export function takesBack(form: Form, name: string, stored: unknown, filled: unknown): boolean {
  const control = form.field(name)
  // A stored file can't be compared with a chosen one.
  if (!control || control.type === 'file') return false
  const [now, before, held] = [stored, filled, form.values[name]].map((value) => textIn(control, value))
  return now !== before && now !== held
}
