/** A record by the names of a form's fields. */
export type Values = Record<string, unknown>

export const isRecord = (value: unknown): value is Values => typeof value === 'object' && value !== null

export type Control = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

const controls = 'input[name], select[name], textarea[name]'

export const controlsOf = (root: ParentNode): Control[] => [...root.querySelectorAll<Control>(controls)]

export const controlsNamed = (root: ParentNode, name: string): Control[] =>
  controlsOf(root).filter((control) => control.name === name)

export const isTickBox = (control: Element): control is HTMLInputElement =>
  control instanceof HTMLInputElement && control.type === 'checkbox'

const isRadio = (control: Element): control is HTMLInputElement =>
  control instanceof HTMLInputElement && control.type === 'radio'

export const isMarkable = (control: Element): control is HTMLInputElement =>
  isTickBox(control) || isRadio(control)

/** A control's value: whether it is ticked, the list of choices, or its text. */
export function heldBy(control: Control): string | boolean | string[] {
  if (isTickBox(control)) return control.checked
  if (control instanceof HTMLSelectElement && control.multiple)
    return [...control.selectedOptions].map((option) => option.value)
  return control.value
}

/** The values within an element by field names. Radio buttons count as one field. */
export function valuesOf(root: ParentNode): Record<string, string | boolean | string[]> {
  const held = controlsOf(root).filter((control) => !isRadio(control) || control.checked)
  return Object.fromEntries(held.map((control) => [control.name, heldBy(control)]))
}
