import { ask } from '../../../lib/dialog/question.ts'
import { post, RequestFailure, type RequestOptions } from '../../../lib/server/request.ts'
import { pageStatuses, Status } from '../codes.ts'
import { parsed, type TestDocument } from './document/document.ts'
import { changesIn, isSame, takeBlocks } from './document/merging.ts'
import type { OpenProtocol } from './open-protocol.ts'
import { hasChanged, merged, type ProtocolRecord, protocols } from './record.ts'

/** The other tester's work stands against a save; it is reported like a refusal of the server. */
class Stopped extends RequestFailure {
  constructor(mess: string) {
    super(200, '', { title: 'Изменения не записаны', mess })
  }
}

/** The user has put off the choice whose entries stay. */
export class Undecided extends Stopped {}

/**
 * Two testers fill one document, each on a page of his own, and each page sends it whole. So before this one does, the
 * blocks that only the other has changed come into it; where both have changed one, the user chooses. Gives the text
 * that the server holds.
 */
export async function bringIn(
  protocol: OpenProtocol,
  own: TestDocument,
  texts: string[],
  request: RequestOptions,
): Promise<string> {
  const { kind, olderKeys } = protocol
  let known = texts.map((text) => parsed(text, olderKeys))
  const isOnPage = own === protocol.document
  const before = isOnPage ? (protocol.before ?? own) : known[0]!
  for (;;) {
    const stored = parsed(await readDocument(protocol, request), olderKeys)
    const { theirs, disputed } = changesIn({ known, stored, own, before }, kind?.catalogue, olderKeys)
    const isAsked = disputed.length > 0
    const coming = isAsked && (await keepsOwn(protocol, disputed)) ? theirs : [...theirs, ...disputed]
    takeBlocks(own, stored, coming)
    if (isOnPage) {
      takeBlocks(before, stored, coming)
      protocol.replaced.tell(coming)
    }
    // The answer may have taken its time: the other tester may have saved again.
    known = [stored]
    if (isAsked) continue
    if (protocol.isFinished && !isSame(own, stored)) throw new Stopped(finished(protocol.record))
    return JSON.stringify(stored)
  }
}

const finished = ({ status }: ProtocolRecord) =>
  `Протокол уже в статусе «${pageStatuses.get(status)?.label}». Проверьте его и нажмите «Сохранить», если изменения нужны.`

/** The document as the server holds it, unless the protocol has gone where a save from here would do harm. */
async function readDocument(protocol: OpenProtocol, request: RequestOptions): Promise<string> {
  const { id, record } = protocol
  const { res } = await post<{ res?: Partial<ProtocolRecord> }>(`${protocols}/info`, { id }, request)
  if (!res?.id) throw new Stopped('Сервер не нашёл протокол.')
  const now = merged(record, res)
  if (now.status === Status.new || hasChanged(now, record, 'gost', 'tdate'))
    throw new Stopped('Протокол начат заново: изменились дата испытаний или ГОСТ. Обновите страницу.')
  if (now.status !== record.status) protocol.take({ status: now.status })
  return JSON.stringify(res.pdata && !Array.isArray(res.pdata) ? res.pdata : {})
}

async function keepsOwn({ kind, visit }: OpenProtocol, keys: string[]): Promise<boolean> {
  const tables = kind?.namesOf(keys).join(', ') ?? ''
  const answer = await visit.keep(
    ask({
      icon: 'warning',
      title: 'Вы и другой испытатель изменили одно и то же',
      text: `${tables}. Чьи записи оставить? Остальные будут потеряны.`,
      // The first button takes an Enter that was meant for the table below.
      buttons: [
        { id: 'later', label: 'Решить позже', look: 'secondary' },
        { id: 'own', label: 'Мои', look: 'danger' },
        { id: 'theirs', label: 'Другого испытателя', look: 'danger' },
      ],
      outside: false,
      visit,
    }),
  )
  if (answer?.button !== 'own' && answer?.button !== 'theirs')
    throw new Undecided(
      `Другой испытатель изменил то же: ${tables}. Нажмите «Сохранить», чтобы выбрать, чьи записи оставить.`,
    )
  return answer.button === 'own'
}
