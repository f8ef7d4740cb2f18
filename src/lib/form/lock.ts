import { type Control, controlsOf } from './values.ts'

export const isLocked = (control: HTMLElement) => control.dataset.locked !== undefined

/** A locked control can't be changed, by the user or by the form's rules, and is sent all the same. */
export function lock(control: Control): void {
  control.dataset.locked = ''
  control.disabled = true
}

/** The form's data with its locked fields, which the browser would leave out as disabled. */
export function dataWithLocked(form: HTMLFormElement): FormData {
  const locked = controlsOf(form).filter(isLocked)
  for (const control of locked) control.disabled = false
  const data = new FormData(form)
  for (const control of locked) control.disabled = true
  return data
}
