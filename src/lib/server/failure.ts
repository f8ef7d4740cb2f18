import { isCovered } from '../dialog/layer.ts'
import { unblock, unblockAll } from '../dialog/overlay.ts'
import { ask, questionAhead } from '../dialog/question.ts'
import { LoadFailure } from '../lazy.ts'
import { tellOutdated } from '../outdated.ts'
import { plainText, sanitised } from '../text/sanitised.ts'
import { failureTitle, isInDoubt, serverMessage, titleAsReason, whatHappened } from './failure-words.ts'
import { markField } from './field-mark.ts'
import { RequestFailure } from './request.ts'

/** Called when the server no longer accepts the session: 401 locks it, 419 ends it. */
let refused: (status: 401 | 419, token?: string) => void = () => {}

export const whenSessionRefused = (act: typeof refused) => {
  refused = act
}

const typedIsKept = 'Введённые данные остались в форме.'

function asText(text: string): DocumentFragment {
  const content = new DocumentFragment()
  content.append(text)
  return content
}

/** The server's message, ready to be shown; nothing if there is none. */
export function shownMessage(failure: RequestFailure): DocumentFragment | undefined {
  const { reply, status } = failure
  const message = serverMessage(failure)
  if (!message) return
  if (!reply) return asText(message)
  return sanitised(status === 500 ? message : message.replaceAll('\n', '<br>'))
}

const explanation = (failure: RequestFailure) =>
  shownMessage(failure) ??
  asText(failure.form ? `${whatHappened(failure)} ${typedIsKept}` : whatHappened(failure))

/** The common reporter: tells the user about a failed request that its caller didn't handle. */
export function ajaxError(failure: RequestFailure): void {
  const { status, reply, token, form } = failure
  unblock(form)
  if (status === 401 || status === 419) refused(status, token)
  else {
    if (status === 400 && reply?.field) markRejected(form, reply.field, explanation(failure))
    tellOnce(failureTitle(failure), explanation(failure))
    if (isInDoubt(failure)) tellOutdated()
  }
  unblockAll()
}

/** Open messages by their text, with their elements. A waiting one has the element of the question before it. */
const unread = new Map<string, { element?: Element }>()

/**
 * When the server is down, all panels of a page fail with the same message, which is shown once. It is shown again if
 * a form covers it.
 */
async function tellOnce(title: string, text: DocumentFragment, forAll = false): Promise<void> {
  const message = `${title}\n${text.textContent}`
  const earlier = unread.get(message)
  if (earlier && !(earlier.element && isCovered(earlier.element))) return
  const told = { element: questionAhead() }
  unread.set(message, told)
  const onShown = (element: Element) => Object.assign(told, { element })
  await ask({ icon: 'error', title, text, forAll, onShown })
  if (unread.get(message) === told) unread.delete(message)
}

/** Marks the field that the server rejected, in the form that was being sent. */
function markRejected(form: HTMLFormElement | undefined, name: string, reason: Node): void {
  const field = form?.querySelector<HTMLElement>(`[name="${CSS.escape(name)}"]`)
  if (field) markField(field, reason)
}

const reloadAdvice = 'Проверьте соединение и повторите. Если это не поможет, обновите страницу.'

function tellNotLoaded(failure: unknown): void {
  console.error(failure)
  tellOnce('Не удалось загрузить часть программы', asText(reloadAdvice), true)
}

const reported = new WeakSet<object>()

/** Reports every uncaught failure once: of requests, and of code that could not be loaded. */
export function reportUncaughtFailures(): void {
  const notLoaded = new WeakSet<object>()
  // The bundler raises this event for every failed import. The error itself can't be told from others.
  window.addEventListener('vite:preloadError', ({ payload }) => notLoaded.add(payload))
  window.addEventListener('unhandledrejection', (event) => {
    const { reason } = event
    const isRequest = reason instanceof RequestFailure
    if (!isRequest && !(reason instanceof LoadFailure) && !notLoaded.has(reason)) return
    event.preventDefault()
    if (reported.has(reason)) return
    reported.add(reason)
    if (isRequest) ajaxError(reason)
    else tellNotLoaded(reason)
  })
}

/** A failure as plain text, for places without a dialog, such as the mark beside a field. */
export function failureText(failure: unknown, fallback: string): string {
  if (!(failure instanceof RequestFailure)) return failure instanceof Error ? failure.message : fallback
  const message = serverMessage(failure)
  return (
    (failure.reply ? plainText(message.replace(/<br\s*\/?>/gi, ' ')) : message) ||
    titleAsReason(failure) ||
    `${fallback} ${whatHappened(failure)}`.trim()
  )
}
