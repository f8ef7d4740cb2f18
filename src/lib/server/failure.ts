import { unblock, unblockAll } from '../dialog/overlay.ts'
import { tell } from '../dialog/question.ts'
import { LoadFailure } from '../lazy.ts'
import { plainText, sanitised } from '../text/sanitised.ts'
import { failureTitle, serverMessage, whatHappened } from './failure-words.ts'
import { markField } from './field-mark.ts'
import { RequestFailure } from './request.ts'

/** What happens when the server no longer accepts the session: 401 locks it, 419 ends it. */
let refused: (status: 401 | 419, token?: string) => void = () => {}

export const whenSessionRefused = (act: typeof refused) => {
  refused = act
}

const typedIsKept = 'Введённые данные остались в форме.'

function explanation(failure: RequestFailure): DocumentFragment {
  const { status, reply, form } = failure
  const message = serverMessage(failure)
  if (!message) return sanitised(form ? `${whatHappened(failure)} ${typedIsKept}` : whatHappened(failure))
  return sanitised(reply && status !== 500 ? message.replaceAll('\n', '<br>') : message)
}

/** The common reporter: tells the user about a failed request that its caller did not handle. */
export function ajaxError(failure: RequestFailure): void {
  const { status, reply, token, form } = failure
  unblock(form)
  if (status === 401 || status === 419) refused(status, token)
  else {
    if (status === 400 && reply?.field) markRejected(form, reply.field, explanation(failure))
    tellOnce(failureTitle(failure), explanation(failure))
  }
  unblockAll()
}

const unread = new Set<string>()

/** When the server is down every panel of a page fails alike: one dialog speaks for all. */
async function tellOnce(title: string, text: DocumentFragment): Promise<void> {
  const message = `${title}\n${text.textContent}`
  if (unread.has(message)) return
  unread.add(message)
  await tell('error', title, text)
  unread.delete(message)
}

/** Marks the field that the server rejected, in the form that was being sent. */
function markRejected(form: HTMLFormElement | undefined, name: string, reason: Node): void {
  const field = form?.querySelector<HTMLElement>(`[name="${CSS.escape(name)}"]`)
  if (field) markField(field, reason)
}

const reloadAdvice = 'Проверьте соединение и повторите. Если это не поможет, обновите страницу.'

const reported = new WeakSet<RequestFailure>()

/** Reports every uncaught failure, once. */
export function reportUncaughtFailures(): void {
  window.addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof LoadFailure)
      tell('error', 'Не удалось загрузить часть программы', reloadAdvice)
    if (!(event.reason instanceof RequestFailure)) return
    event.preventDefault()
    if (reported.has(event.reason)) return
    reported.add(event.reason)
    ajaxError(event.reason)
  })
}

/** A failure as plain text, for places without a dialog, such as the mark beside a field. */
export function failureText(failure: unknown, fallback: string): string {
  if (!(failure instanceof RequestFailure)) return failure instanceof Error ? failure.message : fallback
  return (
    plainText(serverMessage(failure).replace(/<br\s*\/?>/gi, ' ')) ||
    failure.reply?.title ||
    `${fallback} ${whatHappened(failure)}`
  )
}
