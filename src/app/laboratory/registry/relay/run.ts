import { html } from 'lit-html'
import type { Progress } from '#lib/dialog/notice.ts'
import { type Content, tell } from '#lib/dialog/question.ts'
import { ajaxError, failureText } from '#lib/server/failure.ts'
import { isSessionEnd, RequestFailure } from '#lib/server/request.ts'
import { type Command, oneAtATime } from '#lib/session/one-at-a-time.ts'
import type { Visit } from '#lib/visit.ts'
import { FSASync } from './connection/client.ts'
import { RelayFailure } from './connection/failure.ts'

export const serverPath = 'laboratory/requests/protocols/fgissync'

/** Why one item of a run did not succeed, in words for the user. */
export class ItemFailure extends Error {}

/** The registry has been changed, or may have been, and our server doesn't know it. */
export class InRegistry extends ItemFailure {}

interface Outcome {
  done: number
  total: number
  /** Reason → the names of the items that failed for it. */
  failures: Map<string, string[]>
}

interface Run<T> {
  items: T[]
  name(item: T): string
  /** Throws unless the item has succeeded, our server's save included. */
  each(item: T): Promise<unknown>
  /** Called before each item and once at the end. */
  progress(handled: number): void
}

/** Runs one command at a time, and none without the connection. */
export function relayRuns(whenBusy?: () => void) {
  const alone = oneAtATime(whenBusy)
  return (command: Command) => alone((signedIn) => FSASync.api() && command(signedIn))
}

/**
 * Handles the items one after another, also after the page is left. Only the end of the session stops it, because our
 * server could no longer record the changes in the registry.
 */
export async function runThrough<T>(
  signedIn: Visit,
  { items, name, each, progress }: Run<T>,
): Promise<Outcome> {
  const outcome: Outcome = { done: 0, total: items.length, failures: new Map() }
  const fail = (item: T, reason: string) =>
    outcome.failures.set(reason, [...(outcome.failures.get(reason) ?? []), name(item)])
  let isRelayFailureTold = false
  for (const [handled, item] of items.entries()) {
    if (!signedIn.alive) {
      fail(item, 'не обработано, сеанс завершён')
      continue
    }
    progress(handled)
    try {
      await each(item)
      outcome.done++
    } catch (failure) {
      fail(item, reasonOf(failure))
      const cause = failure instanceof ItemFailure ? failure.cause : failure
      if (cause instanceof RelayFailure && !isRelayFailureTold) {
        isRelayFailureTold = true
        FSASync.report(cause)
      }
      if (cause instanceof RequestFailure && isSessionEnd(cause)) {
        signedIn.end()
        ajaxError(cause)
      }
    }
  }
  progress(items.length)
  return outcome
}

export function showCount(notice: Progress, handled: number, total: number, onBar = handled): void {
  notice.message(`Готово ${handled} из ${total}.`)
  notice.percent(Math.min(100, (onBar * 100) / total))
}

export const reasonOf = (failure: unknown) =>
  failureText(failure, 'Ошибка сервера.') || 'ФГИС отклонила запрос'

/** For a save that follows a change in the registry: its failure also tells that the change was made. */
export const afterRegistry = <T>(save: Promise<T>, reason: string): Promise<T> =>
  save.catch((cause) => {
    throw new InRegistry(`${reason} (${reasonOf(cause)})`, { cause })
  })

/** For a change in the registry: without a reply nobody knows whether it was made. */
export const unlessAnswered = <T>(change: Promise<T>, reason: string): Promise<T> =>
  change.catch((cause) => {
    const isUnanswered = cause instanceof RelayFailure && cause.isUnanswered
    throw isUnanswered ? new InRegistry(`ответ не получен, ${reason}`, { cause }) : cause
  })

interface Words {
  success: [title: string, text?: Content]
  /** The text before "n из N". */
  counted: string
}

export const countLine = (counted: string, { done, total }: Outcome) => `${counted}${done} из ${total}`

/** Success only when every item succeeded; otherwise the count, and each failed item with its reason. */
export function tellOutcome(outcome: Outcome, { success, counted }: Words): void {
  if (outcome.done === outcome.total) return void tell('success', ...success)
  tell(
    'warning',
    outcome.done ? 'Выполнено не всё' : 'Не выполнено',
    html`<p>${countLine(counted, outcome)}</p>
      <ul class="list-failures" tabindex="0">
        ${[...outcome.failures].map(([reason, names]) => html`<li><b>${names.join(', ')}</b>: ${reason}</li>`)}
      </ul>`,
  )
}

export const tellNoneSelected = () => void tell('error', 'Ошибка!', 'Не выбраны протоколы')
