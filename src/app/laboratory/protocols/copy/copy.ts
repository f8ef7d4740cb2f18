/*
 * Copies ticked parts of one protocol into the open one, in a fixed order: fetch, compare, ask,
 * write. Box names decide the route. A name without a dot is a field of the record and goes to the
 * server by itself, while a name starting with `d.` is a part of the test document, which is
 * changed in the page and then saved. The question about lost findings comes before either write,
 * so a refusal there leaves both untouched.
 */
import { html } from 'lit-html'
import { confirmed, tell } from '#lib/dialog/question.ts'
import { post, unasked } from '#lib/server/request.ts'
import { allFindings } from '../document/act/act.ts'
import { itemsOf } from '../document/assessment/act.ts'
import { type Contradiction, contradictions, linesOf } from '../document/contradictions.ts'
import { isFilled, type OlderKeys, parsed, type TestDocument } from '../document/document.ts'
import { isVisualCheckBegun } from '../document/visual-check.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { merged, type ProtocolRecord, protocols, struct } from '../record.ts'

/**
 * Returns the literal false so that a caller can report and leave the dialog open in one
 * statement.
 */
function refuse(title: string, text: string): false {
  tell('error', title, text)
  return false
}

const failed = () =>
  refuse(
    'Не удалось скопировать протокол!',
    'Попробуйте повторить попытку позднее или выберите другой протокол',
  )

/**
 * Null and a missing field both become empty text, so they count as equal; the number 1 equals the
 * text '1' in the same way.
 */
const textOf = (record: ProtocolRecord, name: string) => String(Reflect.get(record, name) ?? '')

/** Copies what the ticked boxes name and opens the protocol again. False leaves the dialog open. */
export async function copy(
  protocol: OpenProtocol,
  sourceId: number,
  boxes: string[],
  olderKeys: OlderKeys,
): Promise<boolean> {
  const { id, visit, saving, record } = protocol
  // Each ticked name becomes a flag: `d.tab2` for source 5 gives `{ id: 5, 'd.tab2': 1 }`.
  const request = { id: sourceId, ...Object.fromEntries(boxes.map((name) => [name, 1])) }
  const reply = await post<{ res?: Partial<ProtocolRecord> }>(`${protocols}/info`, request, { visit })
  if (!reply?.res?.id) return failed()
  const source = merged(struct, reply.res)
  if (source.ptp !== record.ptp) return refuse('Ошибка!', 'Выбран протокол с другим видом оценки!')
  if (source.gost !== record.gost) return refuse('Ошибка!', 'Выбран протокол с другим ГОСТом!')

  const differing = boxes.filter(
    (name) => !name.includes('.') && textOf(source, name) !== textOf(record, name),
  )
  // `d.main.speed` becomes `main.speed`. The empty array drops a name of the record's own fields,
  // and a returned string stays whole because flatMap flattens arrays only.
  const names = boxes.flatMap((name) => (name.startsWith('d.') ? name.slice(2) : []))
  // Document parts are not compared, so one ticked `d.` name is enough to go on. True closes the
  // dialog although nothing was written.
  if (!differing.length && !names.length) {
    tell('error', 'Нет данных для записи', 'Данные идентичны')
    return true
  }
  const blocks = isFilled(source.pdata)
    ? blocksFrom(parsed(JSON.stringify(source.pdata), olderKeys), names, protocol)
    : undefined
  if (names.length && !blocks) return failed()
  // Without blocks the spread gives an empty object, the document is compared with itself, and
  // nothing counts as lost.
  const lost = lostWith(protocol, { ...blocks })
  if (lost.length && !(await visit.keep(confirmed(replacing(lost))))) return false

  if (differing.length) {
    const fields = Object.fromEntries(differing.map((name) => [name, textOf(source, name)]))
    await post(`${protocols}/edit`, { id, ...fields }, { visit, refused: 'Сервер не подтвердил запись.' })
  }
  if (names.length) {
    // Whole top-level blocks are replaced, which is why `blocks.main` has to carry the parameters
    // that were not ticked as well.
    protocol.change((document) => Object.assign(document, blocks))
    // The page itself shows a failed save.
    if (!(await unasked(saving.savedata(true)))) return true
  }
  // Reached after a successful save, or when only fields of the record were copied; a failed save
  // returns earlier.
  protocol.outdated.tell()
  return true
}

/** The copied tables and main parameters (`main.…`); undefined when the source has no parameters. */
function blocksFrom(
  source: TestDocument,
  names: string[],
  { document, kind }: OpenProtocol,
): TestDocument | undefined {
  const blocks: TestDocument = {}
  for (const name of names) {
    // `tab2` has no parameter and is taken as a whole table. `main.speed` sets one parameter: the
    // first one starts from this document's `main`, later ones add to the block built so far.
    const [key = '', parameter] = name.split('.')
    if (!parameter) blocks[key] = kind?.copied(key, source)
    else if (!source.main) return
    else blocks.main = { ...(blocks.main ?? document.main), [parameter]: Reflect.get(source.main, parameter) }
  }
  return blocks
}

const replacing = (lost: string[]) => ({
  title: 'Заменить то, что найдено на этом лифте?',
  text: html`Копия удалит: <ul class="text-start mt-2">${lost.map((text) => html`<li>${text}</li>`)}</ul>`,
  yes: 'Заменить',
  danger: true,
  no: 'Отмена',
})

/** The findings and failed checks of this lift that the blocks would take away. */
function lostWith({ document, record, kind }: OpenProtocol, blocks: TestDocument): string[] {
  // Open contradictions are left out, and visual ones count only once the visual check has begun.
  const foundIn = (one: TestDocument): Contradiction[] => [
    ...[...allFindings(one), ...itemsOf(one)].map(({ text }) => ({ by: 'finding' as const, text })),
    ...contradictions(one, record, kind?.catalogue).filter(
      ({ by }) => by !== 'open' && (by !== 'visual' || isVisualCheckBegun(one)),
    ),
  ]
  const kept = foundIn({ ...document, ...blocks }).map(({ text }) => text)
  // Keyed by text, so a finding and a contradiction with the same wording are listed once, the
  // later entry replacing the earlier.
  const lost = new Map(foundIn(document).map((one) => [one.text, one]))
  return linesOf([...lost.values()].filter(({ text }) => !kept.includes(text)))
}
