import { html } from 'lit-html'
import { confirmed, tell } from '#lib/dialog/question.ts'
import { post, type Reply, RequestFailure } from '#lib/server/request.ts'
import type { OlderKeys, TestDocument } from '../document/document.ts'
import { isSwitch, replacesMarks, switches } from '../document/main-parameters.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { merged, type ProtocolRecord, protocols, struct } from '../record.ts'
import { copiedDocument, lostIn } from './copied-document.ts'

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

const pick = (record: ProtocolRecord, names: string[]): Partial<ProtocolRecord> =>
  Object.fromEntries(names.map((name) => [name, Reflect.get(record, name)]))

const overwriting = (lost: string[]) => ({
  title: 'Заменить то, что найдено на этом лифте?',
  text: html`Копия удалит: <ul class="text-start mt-2">${lost.map((text) => html`<li>${text}</li>`)}</ul>`,
  yes: 'Заменить',
  danger: true,
  no: 'Отмена',
})

const textOf = (record: ProtocolRecord, name: string) => String(Reflect.get(record, name) ?? '')

/** Copies what the ticked boxes name and opens the protocol anew. False leaves the dialog open. */
export async function copy(
  protocol: OpenProtocol,
  sourceId: number,
  boxes: string[],
  olderKeys: OlderKeys,
): Promise<boolean> {
  const { id, visit, saving, record, kind } = protocol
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

  const lift = merged(record, pick(source, differing))
  const document = tables.length
    ? copiedDocument(protocol.document, source.pdata, tables, lift, olderKeys)
    : structuredClone(protocol.document)
  if (!document) return failed()
  // Copied tables were made for the source's lift, the others for this one before its header was copied.
  const others = (await kind?.losesWith(lift, record, tables)) ?? []
  kind?.follow(document, lift, (table) => (tables.includes(table) ? source : record))
  const switched = Object.entries(switches).flatMap(([key, name]) => {
    if (!isSwitch(key) || tables.includes(key)) return []
    const [own, copied] = [protocol.document, document].map(({ main }) => Number(main?.[key]))
    return own !== copied && replacesMarks(protocol.document, key, copied!, false) ? name : []
  })
  const lost = [
    ...lostIn(document, protocol.document, record, kind?.catalogue),
    ...[...others, ...switched].map((name) => `отметки и записи, сделанные вручную: ${name}`),
  ]
  if (lost.length && !(await visit.keep(confirmed(overwriting(lost))))) return false
  // What was typed is saved first: the protocol is about to be read from the server again.
  await saving.savedata()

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
  await saveCopy(protocol, document).catch((failure) => {
    // The header has been written, and the page has to show that. The document stays as it was.
    protocol.take(upd, { follows: false })
    saving.waschange()
    throw failure
  })
  protocol.outdated.tell()
  return true
}

async function saveCopy(protocol: OpenProtocol, document: TestDocument): Promise<void> {
  const { id, visit, saving } = protocol
  await saving.settled()
  const pdata = JSON.stringify(document)
  if (pdata === saving.lastdata) return
  await post(`${protocols}/edit`, { id, pdata }, { visit, needsOk: true, refused })
}
