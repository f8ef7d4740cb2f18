import type { Choice } from '../data/settings.ts'
import type { Visit } from '../visit.ts'
import { boxOf } from '../widgets/select/select-box.ts'
import { clear } from './clear.ts'
import { chooseOne, fillForm } from './fill.ts'
import { isLocked, lock } from './lock.ts'
import { textFor } from './stored-text.ts'
import { type Control, controlsNamed, isMarkable, type Values, valuesOf } from './values.ts'

declare global {
  interface HTMLElementEventMap {
    /** A form has been filled with these values. */
    filled: CustomEvent<object>
  }
}

const signs = {
  checking: 'fa-spinner fa-spin text-warning',
  good: 'fa-check text-success',
  bad: 'fa-xmark text-danger',
  info: 'fa-circle-info text-info',
}

export type Sign = keyof typeof signs

/** The fields of a dialog, a settings pane or a card, reached by their names. */
export class Form {
  readonly element: HTMLElement
  readonly visit: Visit

  constructor(element: HTMLElement, visit: Visit) {
    this.element = element
    this.visit = visit
  }

  field<T extends Control = Control>(name: string): T | undefined {
    return controlsNamed(this.element, name)[0] as T | undefined
  }

  /** The values of the fields: texts, ticks and lists. */
  get values() {
    return valuesOf(this.element)
  }

  /** A field's text; empty when there is no such field, or nothing is chosen. */
  text(name: string): string {
    const value = this.values[name]
    return typeof value === 'string' ? value : ''
  }

  isTicked(name: string): boolean {
    return this.values[name] === true
  }

  /** Fills the fields of the same names, without change events. */
  fill(values: object): void {
    fillForm(this.element, values)
    this.element.dispatchEvent(new CustomEvent('filled', { detail: values }))
  }

  /** Sets one field; an empty text clears it. `label` names a choice that the select may lack. */
  set(name: string, value: string | number | boolean, label?: string): void {
    for (const control of controlsNamed(this.element, name).filter((one) => !isLocked(one)))
      if (value === '') clear(control)
      else if (isMarkable(control)) control.checked = value === true || control.value === String(value)
      else if (control instanceof HTMLSelectElement) chooseOne(control, value, label)
      else control.value = textFor(control, String(value))
    this.element.dispatchEvent(new CustomEvent('filled', { detail: { [name]: value } }))
  }

  /** Gives a select other choices, and chooses the first of them. */
  offer(name: string, choices: Choice[]): void {
    this.field(name)?.replaceChildren(...choices.map(({ value, label }) => new Option(label, value)))
    this.set(name, choices[0]?.value ?? '')
  }

  /** Sets one field as if the user had done it, with change events. */
  pick(name: string, value: string | number | boolean, label?: string): void {
    this.set(name, value, label)
    const field = this.field(name)
    if (!field) return
    boxOf(field)?.close()
    field.dispatchEvent(new Event('change', { bubbles: true }))
  }

  /** Shows the state of a check beside a field's label; without a state the icon is removed. */
  sign(name: string, state?: Sign, text = ''): void {
    const part = this.element.querySelector(`[data-part="${CSS.escape(name)}"]`)
    part?.querySelector('.field-sign')?.remove()
    if (!part || !state) return
    const sign = document.createElement('i')
    sign.className = `field-sign fas ${signs[state]}`
    sign.title = text
    sign.setAttribute('role', 'status')
    sign.setAttribute('aria-label', text)
    part.querySelector('.form-label')?.append(sign)
  }

  /** Runs when the user changes one of the fields. */
  on(names: string | string[], act: (control: Control) => void): void {
    this.visit.on(this.element, 'change', ({ target }) => {
      const control = target as Control
      if ([names].flat().includes(control.name)) act(control)
    })
  }

  /** A disabled field isn't sent. */
  enable(name: string, isEnabled = true): void {
    for (const control of controlsNamed(this.element, name))
      control.disabled = !isEnabled || isLocked(control)
  }

  /** Fills fields that the user can't change. Values without a field are sent as hidden fields. */
  lock(values: Values): void {
    const names = Object.keys(values).filter((name) => !name.endsWith('_txt'))
    for (const name of names.filter((name) => !this.field(name)))
      this.element.append(
        Object.assign(document.createElement('input'), { type: 'hidden', name, value: values[name] ?? '' }),
      )
    for (const name of names) controlsNamed(this.element, name).forEach(lock)
    this.fill(values)
  }

  focus(name: string): void {
    this.field(name)?.focus()
  }

  /** Opens the list of a select. */
  open(name: string): void {
    const field = this.field(name)
    if (field) boxOf(field)?.open()
  }
}
