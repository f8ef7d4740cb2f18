import { chosenIn } from './fill.ts'
import type { Form } from './form.ts'
import { textFor } from './stored-text.ts'
import { type Control, isTickBox } from './values.ts'

/** Nothing comes as 0, null or an empty text, a sent text has other line ends, and a date may bring its time. */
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

/** Whether sending the form takes back what was stored in a field after the value that it was filled with. */
export function takesBack(form: Form, name: string, stored: unknown, filled: unknown): boolean {
  const control = form.field(name)
  // A file that is there and one that is to replace it have nothing to compare.
  if (!control || control.type === 'file') return false
  const [now, before, held] = [stored, filled, form.values[name]].map((value) => textIn(control, value))
  return now !== before && now !== held
}
