import { html } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import { askFields } from '#lib/form/ask.ts'
import * as field from '#lib/form/fields.ts'
import { tellOutdated } from '#lib/outdated.ts'
import { ajaxError, failureText } from '#lib/server/failure.ts'
import { isInDoubt } from '#lib/server/failure-words.ts'
import type { Fields } from '#lib/server/fields.ts'
import { download, requireToken, withQuery } from '#lib/server/files/download.ts'
import { isSessionEnd, longWork, post, type Row } from '#lib/server/request.ts'
import { signal } from '#lib/signal.ts'

export const exchangePath = 'customers/sbis'

const nouns = {
  act: { one: 'акт', many: 'акты', pair: 'счет' },
  invoice: { one: 'счет', many: 'счета', pair: 'акт' },
  contract: { one: 'договор', many: 'договоры', pair: undefined },
}

export type ExchangedType = keyof typeof nouns

type Id = Row['id']

/** A request about a document has left, or has ended. */
export const waitingChanged = signal<{ type: ExchangedType; id: Id }>()

/** The server has sent the present state of a document. */
export const documentChanged = signal<{ type: ExchangedType; rows: Row[] }>()

/** Documents of this type were sent with their pairs, which the replies don't contain. */
export const sentInPairs = signal<ExchangedType>()

/** How many requests about each document are under way. Kept apart from the rows: waiting is no status. */
const requests = new Map<string, number>()

export const isWaiting = (type: ExchangedType, id: Id) => requests.has(`${type}-${id}`)

function count(type: ExchangedType, ids: Id[], step: 1 | -1): void {
  for (const id of ids) {
    const key = `${type}-${id}`
    const left = (requests.get(key) ?? 0) + step
    if (left) requests.set(key, left)
    else requests.delete(key)
    waitingChanged.tell({ type, id })
  }
}

function waitFor<T>(type: ExchangedType, ids: Id[], work: Promise<T>): Promise<T> {
  count(type, ids, 1)
  return work.finally(() => count(type, ids, -1))
}

/** Document id → its name for the user. */
export type Names = Map<Id, string>

/** One request for each document, all at the same time; one message lists the failures. */
async function requestEach(type: ExchangedType, names: Names, fields: Fields, failed: string): Promise<void> {
  const documents = [...names]
  const outcomes = await Promise.allSettled(
    documents.map(async ([id]) => {
      const { rows = [] } = await waitFor(
        type,
        [id],
        post(exchangePath, { ...fields, id, type }, { ...longWork, isChange: true }),
      )
      documentChanged.tell({ type, rows })
    }),
  )
  const failures = outcomes.flatMap((outcome, index) =>
    outcome.status === 'rejected' ? [{ name: documents[index]![1], reason: outcome.reason }] : [],
  )
  if (!failures.length) return
  const sessionEnd = failures.find(({ reason }) => isSessionEnd(reason))
  if (sessionEnd) ajaxError(sessionEnd.reason)
  else if (failures.some(({ reason }) => isInDoubt(reason))) tellOutdated()
  // After the end of a session the message waits for the user, who has to know what to send again.
  tell(
    'error',
    `${failed}: ${failures.length} из ${documents.length}`,
    html`<ul class="list-failures" tabindex="0">
      ${failures.map(({ name, reason }) => html`<li><b>${name}</b>: ${isSessionEnd(reason) ? 'прервано' : failureText(reason, '')}</li>`)}
    </ul>`,
  )
}

/** Documents from a list are named in the plural, even a single one. */
export async function send(names: Names, type: ExchangedType, isList: boolean): Promise<void> {
  const { one, many, pair } = nouns[type]
  const answer = await askFields({
    icon: 'question',
    title: isList ? `Отправить ${many} по ЭДО? (${names.size}шт.)` : `Отправить ${one} по ЭДО? `,
    fields: pair
      ? [field.tick('SendInvoceAndAct', `Прикрепить ${pair}`, { hint: '(при наличии)' })]
      : undefined,
    yes: html`<i class="fas fa-paper-plane" aria-hidden="true"></i> Отправить`,
  })
  if (!answer) return
  const double = answer.SendInvoceAndAct ? 1 : 0
  await requestEach(type, names, { action: 'sendDocument', double }, 'Не отправлено')
  if (double) sentInPairs.tell(type)
}

export const checkStatus = (names: Names, type: ExchangedType) =>
  requestEach(type, names, { action: 'statusDocument', row: true }, 'Статус не обновлен')

/** The operator's copies of the documents. */
export async function downloadCopies(list: Id[], type: ExchangedType): Promise<void> {
  const asking = post<{ file?: string; name?: string }>(
    exchangePath,
    { action: 'download', list, type },
    longWork,
  )
  const { file, name } = await waitFor(type, list, asking)
  await download(withQuery(exchangePath, { action: 'download', file: requireToken(file) }), { name })
}
