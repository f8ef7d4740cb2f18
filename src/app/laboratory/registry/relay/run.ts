import { html } from 'lit-html'
import { type Content, tell } from '../../../../lib/dialog/question.ts'
import { ajaxError, failureText } from '../../../../lib/server/failure.ts'
import { isSessionEnd, RequestFailure } from '../../../../lib/server/request.ts'
import { FSASync } from './connection/client.ts'
import { RelayFailure } from './connection/failure.ts'

export const serverPath = 'laboratory/requests/protocols/fgissync'

/** Why one item of a run did not succeed, in words for the user. */
export class ItemFailure extends Error {}

export interface Outcome {
  done: number
  total: number
  failures: { name: string; reason: string }[]
}

interface Run<T> {
  items: T[]
  name(item: T): string
  /** Throws unless the item has succeeded, our server's save included. */
  each(item: T): Promise<unknown>
  /** Called before each item and once at the end. */
  progress(handled: number): void
}

/** A command of which one runs at a time, from its question to its last reply. */
export function oneAtATime(whenBusy?: () => void) {
  let isBusy = false
  const holdWindow = (event: Event) => event.preventDefault()
  return async (command: () => Promise<unknown>): Promise<void> => {
    if (isBusy) return whenBusy?.()
    if (!FSASync.api()) return
    isBusy = true
    window.addEventListener('beforeunload', holdWindow)
    try {
      await command()
    } finally {
      isBusy = false
      window.removeEventListener('beforeunload', holdWindow)
    }
  }
}

/** Handles the items one after another, also when the page is left. Only the end of the session stops it. */
export async function runThrough<T>({ items, name, each, progress }: Run<T>): Promise<Outcome> {
  const outcome: Outcome = { done: 0, total: items.length, failures: [] }
  let isRelayFailureTold = false
  for (const [handled, item] of items.entries()) {
    progress(handled)
    try {
      await each(item)
      outcome.done++
    } catch (failure) {
      outcome.failures.push({ name: name(item), reason: reasonOf(failure) })
      const cause = failure instanceof ItemFailure ? failure.cause : failure
      if (cause instanceof RelayFailure && !isRelayFailureTold) {
        isRelayFailureTold = true
        FSASync.report(cause)
      }
      if (cause instanceof RequestFailure && isSessionEnd(cause)) {
        ajaxError(cause)
        return outcome
      }
    }
  }
  progress(items.length)
  return outcome
}

export const reasonOf = (failure: unknown) =>
  failureText(failure, 'Ошибка сервера.') || 'ФГИС отклонила запрос'

/** For a save that follows a change in the registry: when it fails, the user must hear what did happen. */
export const afterRegistry = <T>(save: Promise<T>, reason: string): Promise<T> =>
  save.catch((cause) => {
    throw new ItemFailure(reason, { cause })
  })

interface Words {
  success: [title: string, text?: Content]
  /** Stands before "n из N". */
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
      <ul class="list-failures">
        ${outcome.failures.map(({ name, reason }) => html`<li><b>${name}</b>: ${reason}</li>`)}
      </ul>`,
  )
}

export const tellNoneSelected = () => void tell('error', 'Ошибка!', 'Не выбраны протоколы')
