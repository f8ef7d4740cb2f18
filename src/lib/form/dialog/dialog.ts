import { openDialog } from '../../dialog/container.ts'
import { Visit } from '../../visit.ts'
import { Form } from '../form.ts'
import type { Values } from '../values.ts'
import type { DialogForm, Opening } from './definition.ts'

/** One opened dialog. Whatever it starts acts on this dialog only and ends with it. */
export class Dialog<R extends object = Values> extends Form {
  readonly form: DialogForm<R>
  readonly opening: Opening
  /** The record's id; 0 for a new one. */
  readonly id: number
  record?: R
  /** The user has typed or chosen something. */
  isTouched = false
  #close = () => {}

  constructor(form: DialogForm<R>, id: number, opening: Opening) {
    const element = document.createElement(form.submit === false ? 'div' : 'form')
    super(element, new Visit({ id }))
    this.form = form
    this.opening = opening
    this.id = id
    element.id = form.id
    for (const type of ['input', 'change']) this.visit.on(element, type, () => (this.isTouched = true))
  }

  get isNew(): boolean {
    return this.id === 0
  }

  /** Comes on screen, in place of the dialog that its container holds. */
  show(): void {
    const container = this.opening.container ?? this.form.container ?? 'MWindow'
    this.#close = openDialog(container, this.element, {
      onClosed: () => this.visit.end(),
      onEscape: () => this.isTouched || this.close(),
    })
  }

  close = (): void => this.#close()
}

export type AnyDialog = Dialog<object>
