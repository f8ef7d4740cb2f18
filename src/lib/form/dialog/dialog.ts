import { openDialog } from '../../dialog/container.ts'
import { mayDiscard } from '../../dialog/leaving.ts'
import { isUserAway } from '../../dialog/question.ts'
import { routeChange } from '../../routes.ts'
import { hasEdits, holds, isWorthKeeping } from '../../unsaved.ts'
import { Visit } from '../../visit.ts'
import { Form } from '../form.ts'
import { lock } from '../lock.ts'
import { controlsOf, type Values } from '../values.ts'
import type { DialogForm, Opening } from './definition.ts'

/** An open dialog, or the form of a page. Its visit ends when it closes. */
export class Dialog<R extends object = Values> extends Form {
  readonly form: DialogForm<R>
  readonly opening: Opening
  /** The record's id; 0 for a new one. */
  readonly id: number
  record?: R
  #isTouched = false
  #isSaved = false
  #close = () => {}

  constructor(form: DialogForm<R>, id: number, opening: Opening) {
    const element = document.createElement(form.submit === false ? 'div' : 'form')
    super(element, new Visit({ id }))
    this.form = form
    this.opening = opening
    this.id = id
    element.id = form.id
    holds(this.visit, () => this.#isTouched)
    if (form.submit !== false)
      for (const type of ['input', 'change']) this.visit.on(element, type, () => this.markChanged())
  }

  get isNew(): boolean {
    return this.id === 0
  }

  /** Adds it to its page, or opens it in its container. */
  show(): void {
    const { page } = this.opening
    if (page) this.#standOn(page)
    else this.#open()
  }

  #standOn({ element, visit }: NonNullable<Opening['page']>): void {
    element.append(this.element)
    visit.onEnd(() => this.visit.end())
    this.#close = () => {
      this.element.remove()
      this.visit.end()
    }
  }

  #open(): void {
    const container = this.opening.container ?? this.form.container ?? 'MWindow'
    routeChange.started.on(() => (isUserAway() && isWorthKeeping(this.visit)) || this.close(), this.visit)
    this.#close = openDialog(container, this.element, {
      forAll: this.form.forAll,
      onClosed: () => this.visit.end(),
      onEscape: () => this.leave(),
      waits: (next) =>
        isWorthKeeping(this.visit) || (this.#expectsInput() && next?.getAttribute('id') !== this.form.id),
    })
  }

  /** A form that isn't saved yet waits below the next dialog, even if nothing was typed. */
  #expectsInput(): boolean {
    return this.form.submit !== false && !this.#isSaved
  }

  /** Values set by code so far don't count as the user's edits. */
  markUnchanged(): void {
    this.#isTouched = false
  }

  /** For presets that are unsaved work: closing asks. */
  markChanged(): void {
    this.#isTouched = true
  }

  /** The server has saved what was typed so far. */
  settle(): void {
    this.#isTouched = false
    this.#isSaved = true
  }

  /** For a record that can't be changed: its fields are shown, but nothing can be typed or sent. */
  makeReadOnly(): void {
    controlsOf(this.element).forEach(lock)
    this.element.querySelector('[type=submit]')?.remove()
    this.element.classList.add('disabled')
    this.settle()
  }

  close = (): void => this.#close()

  /** Closes; asks first if there are unsaved edits. */
  leave = async (): Promise<void> => {
    if (!hasEdits(this.visit) || (await mayDiscard())) this.close()
  }
}

export type AnyDialog = Dialog<object>
