import { html } from 'lit-html'
import { tell } from '../../../../lib/dialog/question.ts'
import { askFields } from '../../../../lib/form/ask.ts'
import * as field from '../../../../lib/form/fields.ts'
import { failureText } from '../../../../lib/server/failure.ts'
import type { Fields } from '../../../../lib/server/fields.ts'
import { download, requireToken, withQuery } from '../../../../lib/server/files/download.ts'
import { isSessionEnd, longWork, post, type Row } from '../../../../lib/server/request.ts'
import { signal } from '../../../../lib/signal.ts'

export const exchangePath = 'customers/sbis'

const nouns = {
  act: { one: 'акт', many: 'акты', pair: 'счет' },
  invoice: { one: 'счет', many: 'счета', pair: 'акт' },
  contract: { one: 'договор', many: 'договоры', pair: undefined },
}

export type DocumentType = keyof typeof nouns

type Id = Row['id']

/** A request about a document has left, or has ended. */
export const waitingChanged = signal<{ type: DocumentType; id: Id }>()

/** The server has told where a document stands now. */
export const documentChanged = signal<{ type: DocumentType; rows: Row[] }>()

/** Documents of this type have gone with their pairs, of which the replies say nothing. */
export const sentInPairs = signal<DocumentType>()

/** How many requests about each document are under way. Kept apart from the rows: waiting is no status. */
const requests = new Map<string, number>()

export const isWaiting = (type: DocumentType, id: Id) => requests.has(`${type}-${id}`)

function count(type: DocumentType, ids: Id[], step: 1 | -1): void {
  for (const id of ids) {
    const key = `${type}-${id}`
    const left = (requests.get(key) ?? 0) + step
    if (left) requests.set(key, left)
    else requests.delete(key)
    waitingChanged.tell({ type, id })
  }
}

function waitFor<T>(type: DocumentType, ids: Id[], work: Promise<T>): Promise<T> {
  count(type, ids, 1)
  return work.finally(() => count(type, ids, -1))
}

/** One request for each document, all at once; what failed is told in one message. */
async function requestEach(type: DocumentType, ids: Id[], fields: Fields, failed: string): Promise<void> {
  const outcomes = await Promise.allSettled(
    ids.map(async (id) => {
      const { rows = [] } = await waitFor(
        type,
        [id],
        post(exchangePath, { ...fields, id, type }, { ...longWork, isChange: true }),
      )
      documentChanged.tell({ type, rows })
    }),
  )
  const failures = outcomes.flatMap((outcome) => (outcome.status === 'rejected' ? [outcome.reason] : []))
  if (!failures.length) return
  if (ids.length === 1 || failures.some(isSessionEnd)) throw failures.find(isSessionEnd) ?? failures[0]
  const reasons = new Set(failures.map((failure) => failureText(failure, 'Нет ответа сервера.')))
  tell(
    'error',
    `${failed}: ${failures.length} из ${ids.length}`,
    html`<ul class="list-failures" tabindex="0">${[...reasons].map((reason) => html`<li>${reason}</li>`)}</ul>`,
  )
}

/** A list is asked about in the plural, also when it holds one document. */
export async function send(ids: Id | Id[], type: DocumentType): Promise<void> {
  const { one, many, pair } = nouns[type]
  const answer = await askFields({
    icon: 'question',
    title: Array.isArray(ids) ? `Отправить ${many} по ЭДО? (${ids.length}шт.)` : `Отправить ${one} по ЭДО? `,
    fields: pair
      ? [field.tick('SendInvoceAndAct', `Прикрепить ${pair}`, { hint: '(при наличии)' })]
      : undefined,
    yes: html`<i class="fas fa-paper-plane" aria-hidden="true"></i> Отправить`,
  })
  if (!answer) return
  const double = answer.SendInvoceAndAct ? 1 : 0
  await requestEach(type, [ids].flat(), { action: 'sendDocument', double }, 'Не отправлено')
  if (double) sentInPairs.tell(type)
}

export const checkStatus = (ids: Id[], type: DocumentType) =>
  requestEach(type, ids, { action: 'statusDocument', row: true }, 'Статус не обновлен')

/** The operator's copies of the documents. */
export async function downloadCopies(list: Id[], type: DocumentType): Promise<void> {
  const asking = post<{ file?: string; name?: string }>(
    exchangePath,
    { action: 'download', list, type },
    longWork,
  )
  const { file, name } = await waitFor(type, list, asking)
  await download(withQuery(exchangePath, { action: 'download', file: requireToken(file) }), { name })
}
