import { type Control, controlsOf } from './values.ts'

export const isLocked = (control: HTMLElement) => control.dataset.locked !== undefined

/** A locked control can't be changed, neither by the user nor by the form's rules, but it is sent. */
export function lock(control: Control): void {
  control.dataset.locked = ''
  control.disabled = true
}

/** The form's data with its locked fields, which browsers leave out because they are disabled. */
export function dataWithLocked(form: HTMLFormElement): FormData {
  const locked = controlsOf(form).filter(isLocked)
  for (const control of locked) control.disabled = false
  const data = new FormData(form)
  for (const control of locked) control.disabled = true
  return data
}
