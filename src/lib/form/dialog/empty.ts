/*
 * Stops the submit event of a form without any input and shows a warning instead. Presets count as
 * input, and so does whatever is held for the form.
 */
import { tell } from '../../dialog/question.ts'
import { isHeld } from '../sending/pending.ts'
import { type Control, controlsOf, isMarkable } from '../values.ts'
import type { AnyDialog } from './dialog.ts'
import { anotherBox } from './look.ts'

const hasValue = (control: Control) =>
  !control.disabled && (isMarkable(control) ? control.checked : control.value.trim() !== '')

function isEmpty({ form, opening }: AnyDialog, element: HTMLFormElement): boolean {
  // A locked preset replaces one of the same name. Only null, undefined and '' are blank, so a
  // preset of 0 makes the form count as filled.
  const presets = Object.values({ ...opening.presets, ...opening.locked })
  // Ticking this box alone enters no data.
  const another = form.more && anotherBox(form.more)
  return (
    !isHeld(element) &&
    presets.every((value) => (value ?? '') === '') &&
    !controlsOf(element).some((control) => control.name !== another && hasValue(control))
  )
}

/** Keeps the form of a new record from being sent without a value or a file: few records can be deleted. */
export function refuseEmpty(dialog: AnyDialog, element: HTMLFormElement): void {
  element.addEventListener('submit', (event) => {
    if (!isEmpty(dialog, element)) return
    event.preventDefault()
    event.stopPropagation()
    tell('warning', 'Запись не заполнена', 'Заполните хотя бы одно поле')
  })
}
