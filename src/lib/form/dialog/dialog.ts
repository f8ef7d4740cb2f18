import { GConf } from '../../config.ts'
import { openDialog } from '../../dialog/container.ts'
import { isUserAway } from '../../dialog/question.ts'
import { hasUnsentField, mayDiscard } from '../../dialog/unsaved.ts'
import { keepWhile } from '../../page/kept.ts'
import { routeChange } from '../../routes.ts'
import { Visit } from '../../visit.ts'
import { Form } from '../form.ts'
import { lock } from '../lock.ts'
import { controlsOf, type Values } from '../values.ts'
import type { DialogForm, Opening } from './definition.ts'

/** One opened dialog, or the form of a page. Whatever it starts acts on this one only and ends with it. */
export class Dialog<R extends object = Values> extends Form {
  readonly form: DialogForm<R>
  readonly opening: Opening
  /** The record's id; 0 for a new one. */
  readonly id: number
  record?: R
  #isTouched = false
  #isSaved = false
  #isWanted = () => false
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
    for (const type of ['input', 'change']) this.visit.on(this.element, type, () => this.#touch(true))
    this.visit.on(window, 'beforeunload', (event) => this.#isTouched && event.preventDefault())
  }

  #touch(isTouched: boolean): void {
    this.#isTouched = isTouched
    if (this.opening.page) GConf.ConfBack = isTouched
  }

  /** Whether the user has typed or chosen something that is not saved yet. */
  get isChanged(): boolean {
    return this.#isTouched
  }

  get isNew(): boolean {
    return this.id === 0
  }

  /** Comes on screen: on its page, or in place of the dialog that its container holds. */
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
    // A changed dialog holds the page, so it sees a change of route only when the screen is locked.
    const waits = () => this.#isTouched || (isUserAway() && this.#isWanted())
    routeChange.started.on(() => waits() || this.close(), this.visit)
    this.#close = openDialog(container, this.element, {
      forAll: this.form.forAll,
      onClosed: () => this.visit.end(),
      onEscape: () => this.leave(),
      isChanged: () => this.#isTouched,
      waits: (next) =>
        this.#isTouched ||
        this.#isWanted() ||
        (this.#expectsInput() && next?.getAttribute('id') !== this.form.id),
    })
  }

  /** A form that is still to be filled in waits below the next dialog, even while nothing has been typed. */
  #expectsInput(): boolean {
    return this.form.submit !== false && !this.#isSaved
  }

  /** What code has put into the form so far is no edit by the user. */
  markUnchanged(): void {
    if (this.#isTouched) this.#touch(false)
  }

  /** For values that the dialog was opened with and that stand nowhere else: closing asks before they are lost. */
  markChanged(): void {
    this.#touch(true)
  }

  /** For what is no edit, but would be missed: the dialog waits as one with edits does, and still closes without a question. */
  keepWhile(isWorthIt: () => boolean): void {
    this.#isWanted = isWorthIt
    keepWhile(isWorthIt, this.visit)
  }

  /** The server has what was typed so far. */
  settle(): void {
    this.#touch(false)
    this.#isSaved = true
  }

  /** For a record that turns out to be closed for changes: its fields are shown, and nothing can be typed or sent. */
  makeReadOnly(): void {
    controlsOf(this.element).forEach(lock)
    this.element.querySelector('[type=submit]')?.remove()
    this.element.classList.add('disabled')
    this.settle()
  }

  close = (): void => this.#close()

  /** Closes, and asks first when something typed would be lost. */
  leave = async (): Promise<void> => {
    const holdsWork = this.#isTouched || hasUnsentField(this.element)
    if (!holdsWork || (await mayDiscard())) this.close()
  }
}

export type AnyDialog = Dialog<object>
