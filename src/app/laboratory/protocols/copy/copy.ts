import { tell } from '../../../../lib/dialog/question.ts'
import { post, type Reply, RequestFailure } from '../../../../lib/server/request.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { merged, type ProtocolRecord, protocols, struct } from '../record.ts'
import { copiedDocument, type OlderKeys } from './copied-document.ts'

const refused = 'Сервер не подтвердил запись.'

function refuse(title: string, text: string): false {
  tell('error', title, text)
  return false
}

const failed = () =>
  refuse(
    'Не удалось скопировать протокол!',
    'Попробуйте повторить попытку позднее или выберите другой протокол',
  )

const textOf = (record: ProtocolRecord, name: string) => String(Reflect.get(record, name) ?? '')

/** Copies what the ticked boxes name and opens the protocol anew. False leaves the dialog open. */
export async function copy(
  protocol: OpenProtocol,
  sourceId: number,
  boxes: string[],
  olderKeys: OlderKeys,
): Promise<boolean> {
  const { id, visit, saving, record } = protocol
  const request = { id: sourceId, ...Object.fromEntries(boxes.map((name) => [name, 1])) }
  const reply = await post<{ res?: Partial<ProtocolRecord> }>(`${protocols}/info`, request, { visit })
  if (!reply?.res?.id) return failed()
  const source = merged(struct, reply.res)
  if (source.ptp !== record.ptp) return refuse('Ошибка!', 'Выбран протокол с другим видом оценки!')
  if (source.gost !== record.gost) return refuse('Ошибка!', 'Выбран протокол с другим ГОСТом!')

  const differing = boxes.filter(
    (name) => !name.includes('.') && textOf(source, name) !== textOf(record, name),
  )
  const tables = boxes.flatMap((name) => (name.startsWith('d.') ? name.slice(2) : []))
  if (!differing.length && !tables.length) {
    tell('error', 'Нет данных для записи', 'Данные идентичны')
    return true
  }

  // What was typed is saved first: the protocol is about to be read from the server again.
  await saving.savedata()
  const lift = differing.includes('maindrive') ? source : record
  const document = tables.length
    ? copiedDocument(protocol.document, source.pdata, tables, lift, olderKeys)
    : undefined
  if (tables.length && !document) return failed()

  let upd: Partial<ProtocolRecord> = {}
  if (differing.length) {
    const fields = Object.fromEntries(differing.map((name) => [name, textOf(source, name)]))
    const written = await post<Reply & { upd?: typeof upd }>(
      `${protocols}/edit`,
      { id, ...fields },
      { visit, refused },
    )
    if (!written.ok && !written.upd) throw new RequestFailure(200, '', { mess: refused })
    upd = written.upd ?? {}
  }
  if (document) {
    await saveCopy(protocol, JSON.stringify(document)).catch((failure) => {
      // The header has been written, and the page has to show that.
      protocol.take(upd)
      throw failure
    })
  }
  protocol.outdated.tell()
  return true
}

async function saveCopy({ id, visit, saving }: OpenProtocol, pdata: string): Promise<void> {
  await saving.settled()
  await post(`${protocols}/edit`, { id, pdata }, { visit, needsOk: true, refused })
}
