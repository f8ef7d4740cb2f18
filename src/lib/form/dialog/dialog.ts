import { openDialog } from '../../dialog/container.ts'
import { routeChange } from '../../routes.ts'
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
  /** The user has typed or chosen something that is not saved yet. */
  isTouched = false
  #close = () => {}

  constructor(form: DialogForm<R>, id: number, opening: Opening) {
    const element = document.createElement(form.submit === false ? 'div' : 'form')
    super(element, new Visit({ id }))
    this.form = form
    this.opening = opening
    this.id = id
    element.id = form.id
    if (form.submit !== false) this.#keepWhatIsTyped()
  }

  #keepWhatIsTyped(): void {
    for (const type of ['input', 'change']) this.visit.on(this.element, type, () => (this.isTouched = true))
    this.visit.on(window, 'beforeunload', (event) => this.isTouched && event.preventDefault())
  }

  get isNew(): boolean {
    return this.id === 0
  }

  /** Comes on screen, in place of the dialog that its container holds. */
  show(): void {
    const container = this.opening.container ?? this.form.container ?? 'MWindow'
    opened.add(this)
    this.#close = openDialog(container, this.element, {
      onClosed: () => {
        opened.delete(this)
        this.visit.end()
      },
      onEscape: () => this.leave(),
    })
  }

  close = (): void => this.#close()

  /** Closes unless something typed would be lost. */
  leave(): void {
    if (!this.isTouched) this.close()
  }
}

const opened = new Set<AnyDialog>()

routeChange.started.on(() => {
  for (const dialog of opened) dialog.leave()
})

export type AnyDialog = Dialog<object>
