import { html, nothing, render } from 'lit-html'
import { ownMarkup } from '../text/sanitised.ts'
import { type Content, type Icon, isUserAway, untilBack } from './question.ts'

export type Position =
  'topRight' | 'topLeft' | 'top' | 'bottom' | 'bottomLeft' | 'bottomRight' | 'centerLeft' | 'centerRight'

export interface NoticeSettings {
  /** What the notice shows; a text is taken as markup and cleaned. */
  div?: Content
  position?: Position
  /** Milliseconds after which it closes by itself. */
  timeout?: number | false
  closeWith?: string[]
  className?: string
  /** Contains no user's work, so it may be shown on the lock screen. */
  forAll?: boolean
  onClose?: () => void
}

export interface Notice {
  id: string
  element: HTMLElement
  close: () => void
}

const mostAtOnce = 10
const closingTime = 250
const queue: (() => void)[] = []
let shown = 0
let count = 0

function stack(position: Position): HTMLElement {
  const id = `notices-${position}`
  const found = document.getElementById(id)
  if (found) return found
  const made = document.createElement('div')
  made.id = id
  made.className = `notices notices-${position}`
  made.setAttribute('aria-live', 'polite')
  document.body.append(made)
  return made
}

/** Sets a class, because a selector with `:has()` would slow every click on a long page. */
function markToasts(stack: HTMLElement) {
  const only = [...stack.children].every((notice) => notice.classList.contains('toast-notice'))
  stack.classList.toggle('toasts-only', only)
}

/** Shows a notice. At most ten are visible; further ones wait, and all wait while the user is away. */
export function showNotice(settings: NoticeSettings = {}): Notice {
  const { div = '', position = 'topRight', timeout = false, closeWith = ['button'] } = settings
  const element = document.createElement('div')
  element.id = `notice-${++count}`
  element.className = `notice ${settings.className ?? ''}`
  element.toggleAttribute('data-for-all', Boolean(settings.forAll))
  let state: 'waiting' | 'shown' | 'closed' = 'waiting'

  function close() {
    if (state === 'closed') return
    const wasShown = state === 'shown'
    state = 'closed'
    settings.onClose?.()
    if (!wasShown) return
    element.classList.add('notice-closing')
    setTimeout(() => {
      element.remove()
      markToasts(stack(position))
    }, closingTime)
    shown--
    queue.shift()?.()
  }

  function show() {
    if (state === 'closed') return void queue.shift()?.()
    state = 'shown'
    shown++
    stack(position).append(element)
    markToasts(stack(position))
    if (timeout) {
      element.role = 'alert'
      setTimeout(close, timeout)
    }
  }

  render(typeof div === 'string' ? ownMarkup(div) : div, element)
  if (closeWith.includes('button') && !element.querySelector('.noty_close')) element.prepend(closeCross())
  element.addEventListener('click', (event) => {
    if (event.target instanceof Element && event.target.closest('.noty_close')) close()
  })
  const showInTurn = () => (shown < mostAtOnce ? show() : queue.push(show))
  if (isUserAway() && !settings.forAll) untilBack().then(showInTurn)
  else showInTurn()
  return { id: element.id, element, close }
}

function closeCross(): HTMLElement {
  const cross = document.createElement('button')
  cross.type = 'button'
  cross.className = 'noty_close btn-close'
  cross.title = 'Закрыть'
  cross.setAttribute('aria-label', 'Закрыть')
  return cross
}

const toastTime = 10_000

/** A short message at the bottom right that counts down its ten seconds. */
export function toast(icon: Icon, text: string, heading?: Content, forAll = false): Notice {
  return showNotice({
    position: 'bottomRight',
    timeout: toastTime,
    className: `toast-notice toast-${icon}`,
    forAll,
    div: html`${heading ? html`<strong class="toast-heading">${heading}</strong>` : nothing}
      <span class="toast-text">${text}</span>
      <span class="toast-countdown" style="animation-duration: ${toastTime}ms"></span>`,
  })
}

/** Shows the progress of long work: in a notice, a part of a dialog or an element's wait overlay. */
export interface ProgressView {
  title: (text: string) => void
  message: (text: string) => void
  /** In percent; a label replaces the number on the bar. */
  percent: (value: number, label?: string) => void
  fail: (text: string) => void
  done: () => void
  close: () => void
}

export interface Progress extends Notice, ProgressView {
  counted: (done: number, total: number) => void
  /** For work that changes the look of its notice. */
  change: (change: Partial<NoticeState>) => void
}

interface NoticeState extends ProgressState {
  icon: string
  look: string
}

export interface ProgressState {
  /** The unit after the number. */
  sign?: string
  title: string
  message: Content
  share?: number
  /** Replaces the number on the bar. */
  label?: string
}

export const progressLines = ({
  title,
  message,
  share,
  sign = '%',
  label = `${share}${sign}`,
}: ProgressState) => html`<div class="alert-title">${title}</div>
  <div class="alert-message">${message}</div>
  ${
    share === undefined
      ? nothing
      : html`<div class="progress"><div class="progress-bar progress-bar-striped" style="width: ${share}%">${label}</div></div>`
  }`

const doneNoticeTime = 3000

/** The notice of a long job: a title, a message line and a bar; `stop` adds the button that ends the job. */
export function progressNotice(
  title: string,
  options: { icon?: string; doneIcon?: string; stop?: () => void } = {},
): Progress {
  const { icon = 'fas fa-sync fa-spin', doneIcon = 'fas fa-circle-check', stop } = options
  const state: NoticeState = { title, message: '', icon, look: 'info' }
  const content = document.createElement('div')
  const notice = showNotice({
    position: 'bottomLeft',
    className: 'progress-notice',
    div: html`${content}`,
  })

  function draw(change: Partial<NoticeState>) {
    Object.assign(state, change)
    render(
      html`<div class="alert alert-${state.look}">
        <i class="${state.icon} alert-icon" aria-hidden="true"></i>
        ${progressLines(state)}
        ${stop && state.icon === icon ? html`<button type="button" class="btn btn-danger btn-sm" @click=${stop}>Прервать</button>` : nothing}
      </div>`,
      content,
    )
  }

  draw({})
  return {
    ...notice,
    change: draw,
    title: (title) => draw({ title }),
    message: (message) => draw({ message }),
    percent: (value) => draw({ share: Math.round(value) }),
    counted: (done, total) =>
      draw({ message: `Готово ${done} из ${total}`, share: total ? Math.round((done / total) * 100) : 0 }),
    fail: (message) => draw({ message, icon: 'fas fa-triangle-exclamation', look: 'danger' }),
    done() {
      draw({ icon: doneIcon })
      setTimeout(notice.close, doneNoticeTime)
    },
  }
}
