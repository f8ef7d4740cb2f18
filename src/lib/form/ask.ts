import { html, nothing, render } from 'lit-html'
import { openDialog } from '../dialog/container.ts'
import { mayDiscard } from '../dialog/leaving.ts'
import { blockUI } from '../dialog/overlay.ts'
import { type Content, isUserAway, type Question, questionHead, tell } from '../dialog/question.ts'
import { pageInit } from '../marked.ts'
import { tellOutdated } from '../outdated.ts'
import { routeChange } from '../routes.ts'
import { ajaxError, shownMessage } from '../server/failure.ts'
import { isInDoubt, titleAsReason, whatHappened } from '../server/failure-words.ts'
import { markField } from '../server/field-mark.ts'
import type { Fields } from '../server/fields.ts'
import { isSessionEnd, ofChange, RequestFailure } from '../server/request.ts'
import { holds } from '../unsaved.ts'
import { Visit } from '../visit.ts'
import type { FormContext } from './fields/part.ts'
import { drawParts, type Parts, startParts } from './fields/section.ts'
import { Form } from './form.ts'
import { fieldsOf } from './sending/body.ts'
import type { Values } from './values.ts'

/** A question with form fields. */
export interface FormQuestion extends Pick<Question, 'icon' | 'title' | 'text' | 'focus'> {
  fields?: Parts
  /** Values for the fields, over their own start values; `<name>_txt` labels the choice of a server select. */
  presets?: Values
  /** The path of those server selects that have none of their own. */
  helper?: string
  /** Labels of the two buttons. */
  yes?: Content
  no?: Content
  /**
   * The confirming button destroys something. Without fields the other one gets the focus, so that a second Enter
   * does no harm.
   */
  danger?: boolean
  /** Rules between fields; runs once they are filled. */
  ready?(form: Form): unknown
  /** Returns what is wrong with the answer; the question then stays open. */
  check?(form: Form): string | undefined
}

export interface SendingQuestion<T> extends FormQuestion {
  /** An error is shown in the question, which stays open. */
  send(answer: Fields, form: Form): T | Promise<T>
}

/** Resolves with the fields as a form would send them, or with nothing when the user cancels. */
export const askFields = (question: FormQuestion): Promise<Fields | undefined> =>
  askAndSend({ ...question, send: (answer) => answer })

/** Resolves with what `send` gave, or with nothing when the user cancels. */
export const askAndSend = <T>(question: SendingQuestion<T>): Promise<T | undefined> =>
  new OpenQuestion(question).answered()

const tryAgain = 'Не удалось выполнить. Попробуйте ещё раз'

class OpenQuestion<T> extends Form {
  readonly #form: HTMLFormElement
  readonly #question: SendingQuestion<T>
  readonly #problem = document.createElement('div')
  #isChanged = false
  #sending: Promise<void> | undefined
  #result: T | undefined
  #close = () => {}

  constructor(question: SendingQuestion<T>) {
    const form = document.createElement('form')
    super(form, new Visit())
    this.#form = form
    this.#question = question
  }

  async answered(): Promise<T | undefined> {
    const { fields = [], helper, presets, ready } = this.#question
    const context: FormContext = { id: 'answer', isNew: true, helper }
    this.#draw(context)
    this.#show()
    startParts(fields, this, context)
    pageInit(this.element)
    if (presets) this.fill(presets)
    this.#focusFirst()
    ready?.(this)
    this.#listen()
    await new Promise<void>((closed) => this.visit.onEnd(closed))
    // A request that is still running goes on when the page is left, and the caller gets its result.
    await this.#sending
    return this.#result
  }

  #draw(context: FormContext): void {
    const { fields, yes = 'ОК', no = 'Отмена', danger } = this.#question
    this.element.className = 'modal-dialog modal-dialog-centered'
    this.#problem.className = 'question-problem text-danger'
    this.#problem.role = 'alert'
    render(
      html`<div class="modal-content">
        <div class="modal-body text-center">
          ${questionHead(this.#question, 'form-question')}
          ${fields ? html`<div class="question-fields">${drawParts(fields, context)}</div>` : nothing}
          ${this.#problem}
        </div>
        <div class="modal-footer justify-content-center">
          <button type="button" class="btn btn-secondary" data-no @click=${() => this.#close()}>${no}</button>
          <button type="submit" class="btn btn-${danger ? 'danger' : 'primary'}">${yes}</button>
        </div>
      </div>`,
      this.element,
    )
  }

  #show(): void {
    this.#close = openDialog('QWindow', this.element, {
      focus: this.#question.focus !== false,
      onClosed: () => this.visit.end(),
      onEscape: () => this.#leave(),
      waits: () => true,
    })
  }

  #listen(): void {
    const { visit, element } = this
    for (const type of ['input', 'change'])
      visit.on(element, type, () => {
        this.#isChanged = true
      })
    holds(visit, () => this.#isChanged)
    routeChange.started.on(() => (isUserAway() && this.#isChanged) || this.#close(), visit)
    visit.on(element, 'submit', (event) => {
      event.preventDefault()
      this.#sending ??= this.#submit().finally(() => {
        this.#sending = undefined
      })
    })
  }

  async #leave(): Promise<void> {
    if (!this.#sending && (!this.#isChanged || (await mayDiscard()))) this.#close()
  }

  async #submit(): Promise<void> {
    const problem = this.#question.check?.(this)
    this.#problem.replaceChildren(problem ?? '')
    if (problem) return this.#focusFirst()
    const answer = fieldsOf(this.#form)
    const unblock = blockUI(this.element.querySelector('.modal-content'))
    try {
      this.#result = await this.#question.send(answer, this)
      this.#close()
    } catch (failure) {
      this.#refuse(ofChange(failure))
    } finally {
      unblock()
    }
  }

  #refuse(failure: unknown): void {
    if (!(failure instanceof RequestFailure))
      this.#problem.replaceChildren(failure instanceof Error ? failure.message : tryAgain)
    else if (isSessionEnd(failure) || !this.visit.alive) {
      ajaxError(failure)
      // After the sign-in a question only comes back if something was typed into it.
      if (isSessionEnd(failure) && !this.#isChanged) this.#tellBrokenOff()
    } else {
      this.#problem.replaceChildren(
        shownMessage(failure) ?? (titleAsReason(failure) || whatHappened(failure)),
      )
      if (isInDoubt(failure)) tellOutdated()
      const rejected = this.field(failure.reply?.field ?? '')
      if (rejected) markField(rejected)
    }
  }

  #tellBrokenOff(): void {
    const { title, text } = this.#question
    tell('warning', 'Не выполнено', html`<p>${title} ${text}</p>Сеанс прервался. Повторите действие.`)
  }

  #focusFirst(): void {
    const { focus, danger } = this.#question
    if (focus === false) return
    const candidates = this.element.querySelectorAll<HTMLElement>(
      ':is(input, textarea, [type=submit]):not(:disabled, [type=radio]:not(:checked))',
    )
    const first =
      this.element.querySelector<HTMLElement>('.focus') ??
      [...candidates].find((one) => one.checkVisibility())
    const isToFill =
      (first instanceof HTMLInputElement || first instanceof HTMLTextAreaElement) && !first.value
    // A second Enter must not confirm what can't be undone.
    if (danger && !isToFill && !this.#isChanged) {
      this.element.querySelector<HTMLElement>('[data-no]')?.focus()
      return
    }
    first?.focus()
    if (first instanceof HTMLInputElement) first.select()
  }
}
