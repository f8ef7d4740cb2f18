import { html, nothing, render, type TemplateResult } from 'lit-html'
import type { Visit } from '../visit.ts'
import { closeLayer, isCovered, openLayer } from './layer.ts'

export type Icon = 'success' | 'error' | 'warning' | 'info' | 'question'

/** A text, one of our templates, or outside markup after `sanitised`. */
export type Content = string | TemplateResult | DocumentFragment

export interface Button {
  id: string
  label: string
  icon?: string
  look?: 'primary' | 'secondary' | 'success' | 'danger' | 'warning' | 'info'
}

export interface Answer {
  button: string
}

export interface Question {
  icon?: Icon
  title: string | TemplateResult
  text?: Content
  footer?: Content
  /** The first one confirms. It stands last, as in forms. */
  buttons?: Button[]
  /** A click outside dismisses it; true by default. */
  outside?: boolean
  cross?: boolean
  /**
   * The id of the button that gets the focus; by default the first one. False leaves the focus where it is, for
   * questions that may open while the user types.
   */
  focus?: string | false
  /** The question is dismissed when this visit ends. */
  visit?: Visit
  /** Contains no user's work, so it may be shown on the lock screen. */
  forAll?: boolean
  onShown?: (element: HTMLElement) => void
}

const icons: Record<Icon, string> = {
  success: 'fa-circle-check text-success',
  error: 'fa-circle-xmark text-danger',
  warning: 'fa-triangle-exclamation text-warning',
  info: 'fa-circle-info text-info',
  question: 'fa-circle-question text-primary',
}

let previous: Promise<unknown> = Promise.resolve()
let waiting = 0
/** Replaced when the screen is locked. Questions from before that are no longer shown. */
let round = {}
/** The open questions, each with the function that closes it. */
const shown = new Map<Element, () => void>()
let isAway = false
/** Questions and messages that wait until the user is back. */
const heldBack: (() => void)[] = []

/** Whether the window's user has locked it, or was signed out, and isn't back yet. */
export const isUserAway = () => isAway

export async function untilBack(): Promise<void> {
  while (isAway) await new Promise<void>((goOn) => heldBack.push(goOn))
}

/**
 * The question that the next one has to wait for. One that is covered doesn't count: a form above it must be able to
 * ask.
 */
export function questionAhead(): Element | undefined {
  const last = [...shown.keys()].at(-1)
  return last && !isCovered(last) ? last : undefined
}

/** True while a question is on screen or waits for its turn. */
export const isAsking = () => waiting > 0

/**
 * Asks the user. Resolves with the answer, or with nothing when the question was dismissed. Questions are shown one
 * after another, and wait while the user is away.
 */
export async function ask(question: Question): Promise<Answer | undefined> {
  if (isAway && !question.forAll) await untilBack()
  waiting++
  const mine = round
  const turn = shown.size && !questionAhead() ? Promise.resolve() : previous
  const answer = turn
    .then(() => (mine === round ? show(question) : putAside(question)))
    .finally(() => waiting--)
  previous = answer.catch(() => {})
  return answer
}

/** The user has left: open questions are dismissed, and messages wait until he is back. */
export function putQuestionsAside(): void {
  round = {}
  isAway = true
  for (const dismiss of [...shown.values()]) dismiss()
}

function putAside(question: Question): undefined {
  if (!question.buttons) ask(question)
}

/** Questions of a public page are shown even if the user has left, unless unsaved work waits for him. */
export function letVisitorsAsk(): void {
  isAway = false
}

export function bringBackQuestions(): void {
  isAway = false
  for (const goOn of heldBack.splice(0)) goOn()
}

export const tell = (icon: Icon, title: string, text?: Content) => ask({ icon, title, text })

interface Confirmation extends Omit<Question, 'buttons'> {
  yes?: string
  no?: string
  /** The confirming button destroys something. The other one gets the focus, so that a second Enter does no harm. */
  danger?: boolean
}

/** True only when the user chose the confirming button. */
export async function confirmed(question: Confirmation) {
  const { yes = 'Да', no = 'Нет', danger, ...rest } = question
  const buttons: Button[] = [
    { id: 'yes', label: yes, look: danger ? 'danger' : 'primary' },
    { id: 'no', label: no, look: 'secondary' },
  ]
  const focus = danger ? 'no' : 'yes'
  return (await ask({ icon: 'warning', focus, ...rest, buttons }))?.button === 'yes'
}

/** The icon, the title and the text; `id` begins the ids of the latter two. */
export const questionHead = ({ icon, title, text }: Pick<Question, 'icon' | 'title' | 'text'>, id: string) =>
  html`${icon ? html`<i class="question-icon fas ${icons[icon]}" aria-hidden="true"></i>` : nothing}
    <h2 class="question-title" id="${id}-title">${title}</h2>
    ${text ? html`<div class="question-text" id="${id}-text">${text}</div>` : nothing}`

/** Rendering empties a fragment, and a message may be shown twice. */
const copyOf = (content?: Content) =>
  content instanceof DocumentFragment ? (content.cloneNode(true) as DocumentFragment) : content

function show(question: Question): Promise<Answer | undefined> {
  const buttons = question.buttons ?? [{ id: 'ok', label: 'ОК', look: 'primary' }]
  const element = document.createElement('div')
  element.className = 'modal question'
  element.setAttribute('role', 'alertdialog')
  element.setAttribute('aria-labelledby', 'question-title')
  element.setAttribute('aria-describedby', 'question-text')
  document.body.append(element)

  return new Promise((resolve) => {
    const close = (answer?: Answer) => {
      shown.delete(element)
      closeLayer(element)
      element.remove()
      resolve(answer)
    }
    const dismiss = () => close()
    const choose = (button: Button) => (event: Event) => {
      event.preventDefault()
      close({ button: button.id })
    }

    const [confirming, ...others] = buttons.map(
      (button, index) => html`<button
        type=${index ? 'button' : 'submit'}
        class="btn btn-${button.look ?? (index ? 'secondary' : 'primary')}"
        data-button=${button.id}
        @click=${index ? choose(button) : nothing}
      >${button.icon ? html`<i class=${button.icon} aria-hidden="true"></i> ` : nothing}${button.label}</button>`,
    )
    render(
      html`<form class="modal-dialog modal-dialog-centered" @submit=${choose(buttons[0]!)}>
        <div class="modal-content">
          ${question.cross ? html`<button type="button" class="btn-close question-cross" aria-label="Закрыть" @click=${dismiss}></button>` : nothing}
          <div class="modal-body text-center">${questionHead({ ...question, text: copyOf(question.text) }, 'question')}</div>
          <div class="modal-footer justify-content-center">
            ${others}${confirming}
          </div>
          ${question.footer ? html`<div class="question-footer">${copyOf(question.footer)}</div>` : nothing}
        </div>
      </form>`,
      element,
    )
    element.addEventListener('mousedown', (event) => {
      const outside = event.target === element || event.target === element.firstElementChild
      // The second click of a double click on the opener lands here.
      if (outside && event.detail < 2 && question.outside !== false) dismiss()
    })
    openLayer(element, dismiss, question.focus !== false)
    if (question.focus !== false)
      element.querySelector<HTMLElement>(`[data-button="${question.focus ?? buttons[0]?.id}"]`)?.focus()
    shown.set(element, () => {
      putAside(question)
      dismiss()
    })
    question.onShown?.(element)
    question.visit?.onEnd(() => element.isConnected && dismiss())
  })
}
