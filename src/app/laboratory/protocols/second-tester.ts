import { toast } from '#lib/dialog/notice.ts'
import { ask } from '#lib/dialog/question.ts'
import { post, RequestFailure, type RequestOptions } from '#lib/server/request.ts'
import { pageStatuses, Status } from '../codes.ts'
import { TabLi } from './document/assessment/check-texts.ts'
import { deviceNames } from './document/assessment/devices.ts'
import { byContent, type Place, textIn } from './document/by-content.ts'
import { changesIn, isSame, notePutBack, withFollowed } from './document/changes.ts'
import { parsed, type TestDocument } from './document/document.ts'
import { merge, takePlaces } from './document/merging.ts'
import { visualItems } from './document/visual-check.ts'
import type { OpenProtocol } from './open-protocol.ts'
import { changedIn, hasChanged, hasOtherHeader, merged, type ProtocolRecord, protocols } from './record.ts'
import { circuits } from './tables/measurements/circuits.ts'
import { earthingPoints } from './tables/measurements/earthing-points.ts'
import { testedQuantities } from './tables/measurements/tested-quantities.ts'

const title = 'Изменения не записаны'

/** A save that must not go on, mostly for what another page has saved; it is reported like a refusal of the server. */
export class Stopped extends RequestFailure {
  constructor(mess: string) {
    super(200, '', { title, mess })
  }
}

/** The user has put off the choice whose entries stay. */
export class Undecided extends Stopped {}

/**
 * A second tester fills the same document on a page of his own, or the first one does so on his phone, and each page
 * sends it whole. So before this one does, what only the other has changed comes into it; where both have changed the
 * same, the user chooses. Gives the text that the server holds.
 */
export async function bringIn(
  protocol: OpenProtocol,
  own: TestDocument,
  texts: string[],
  request: RequestOptions,
  overtaken: string[] = [],
): Promise<string> {
  const { kind, olderKeys } = protocol
  const read = (text: string) => byContent(parsed(text, olderKeys))
  let known = texts.map(read)
  const isOnPage = own === protocol.document
  const { status } = protocol.record
  for (;;) {
    const asked = protocol.record
    const { text, header } = await readDocument(protocol, request)
    const news = () => newsIn(header, asked, protocol.record)
    const sent = isOnPage ? ownIn(news(), protocol) : {}
    if (Object.keys(sent).length) {
      // Before anything is compared: another page may have made the same change, and people have gone on from there.
      protocol.take(sent)
      await protocol.kind?.lacking()
      continue
    }
    const stored = parsed(text, olderKeys)
    const [there, here] = [byContent(stored), byContent(own)]
    const before = isOnPage ? (protocol.before ?? here) : known[0]!
    if (before === protocol.before) for (const one of known) notePutBack(here, before, one)
    // Who fills it alone has seen on his other page what he saved here, and may have corrected it there.
    const unentered = withFollowed(before, protocol.followed)
    const saved = protocol.hasSecondTester ? unentered : known[0]!
    const isOtherLift = hasChanged(
      merged(protocol.record, news()),
      protocol.record,
      'maindrive',
      'ltp',
      'wparams',
    )
    const { theirs, disputed } = changesIn(
      {
        known,
        overtaken: overtaken.map(read),
        stored: there,
        own: here,
        before,
        unentered,
        saved,
        isOtherLift,
      },
      kind?.catalogue,
      olderKeys,
    )
    const isAsked = disputed.length > 0
    // A question that came between two digits would leave half a reading behind.
    if (isAsked && (await protocol.paused())) continue
    const keeps = isAsked && (await keepsOwn(protocol, disputed))
    const coming = keeps ? theirs : [...theirs, ...disputed]
    const lift = merged(protocol.record, news())
    const marked = merge(own, stored, coming, lift, kind?.catalogue)
    if (isOnPage) {
      if (protocol.before) {
        takePlaces(protocol.before, there, coming)
        takePlaces(protocol.before, own, marked)
      }
      protocol.replaced.tell(coming)
      if (hasOtherHeader(lift, protocol.record)) {
        toast('info', changedIn(lift, protocol.record).join(', '), 'Данные протокола обновлены')
        // The page that has changed them makes the document follow, and that comes with the document.
        protocol.take(news(), { follows: false })
      }
    }
    // The answer may have taken its time: the other tester may have saved again.
    known = [there]
    if (isAsked) continue
    const isStored = isSame(byContent(own), there)
    if (protocol.isFinished && protocol.record.status !== status && !isStored)
      throw new Stopped(finished(protocol.record))
    // The order of its entries is no change, or two pages would go on correcting each other.
    if (isStored) return JSON.stringify(own)
    return overtaken.find((one) => isSame(read(one), there)) ?? JSON.stringify(stored)
  }
}

/** Whether the page has shown what the server holds: the document and the header. */
export async function isCurrent(protocol: OpenProtocol): Promise<boolean> {
  const { document, olderKeys, record, visit } = protocol
  const { text } = await readDocument(protocol, { visit })
  const stored = parsed(text, olderKeys)
  return isSame(byContent(document), byContent(stored)) && !hasOtherHeader(protocol.record, record)
}

const finished = ({ status }: ProtocolRecord) =>
  `Протокол уже в статусе «${pageStatuses.get(status)?.label}». Проверьте его и нажмите «Сохранить», если изменения нужны.`

/** What another page has changed in the header. What this one has changed since it asked is newer than the answer. */
const newsIn = (header: ProtocolRecord, asked: ProtocolRecord, record: ProtocolRecord) =>
  fieldsOf(header, (name) => Reflect.get(record, name) === Reflect.get(asked, name))

/** What this page has sent itself, and hears of only now, with the texts that belong to it. */
function ownIn(news: Partial<ProtocolRecord>, { record, sent }: OpenProtocol): Partial<ProtocolRecord> {
  const [now, wanted] = [merged(record, news), merged(record, sent)]
  const own = (Object.keys(sent) as (keyof ProtocolRecord)[]).filter(
    (name) => hasChanged(now, record, name) && !hasChanged(now, wanted, name),
  )
  return fieldsOf(news, (name) => own.some((field) => name === field || name.startsWith(`${field}_`)))
}

const fieldsOf = (record: Partial<ProtocolRecord>, matches: (name: keyof ProtocolRecord) => boolean) =>
  Object.fromEntries(
    Object.entries(record).filter(([name]) => matches(name as keyof ProtocolRecord)),
  ) as Partial<ProtocolRecord>

/** The protocol as the server holds it, unless it has gone where a save from here would do harm. */
async function readDocument(
  protocol: OpenProtocol,
  request: RequestOptions,
): Promise<{ text: string; header: ProtocolRecord }> {
  const { id, record } = protocol
  const { res } = await post<{ res?: Partial<ProtocolRecord> }>(`${protocols}/info`, { id }, request)
  if (!res?.id) throw new RequestFailure(200, '', { title, mess: 'Сервер не нашёл протокол.' })
  const now = merged(record, res)
  if (now.status === Status.new || hasChanged(now, record, 'gost', 'tdate'))
    throw new Stopped('Протокол начат заново: изменились дата испытаний или ГОСТ. Обновите страницу.')
  const { status, prnum, pdate, appr_txt, fgisid, sip2, sip2_txt } = now
  // A finished document doesn't follow its header, so that can be shown as it is.
  if (protocol.isFinished && hasOtherHeader(now, record)) protocol.take(now, { follows: false })
  else if (hasChanged(now, record, 'status', 'pdate', 'sip2'))
    protocol.take({ status, prnum, pdate, appr_txt, fgisid, sip2, sip2_txt })
  return { text: JSON.stringify(res.pdata && !Array.isArray(res.pdata) ? res.pdata : {}), header: now }
}

const entryNames: Record<string, ((id: number) => string | undefined) | undefined> = {
  visualelka: (id) => visualItems[id - 1],
  caeit: (id) => circuits[id - 1],
  grounding: (id) => earthingPoints[id],
  devcheck: (id) => deviceNames[id - 1],
  testLift: (id) => testedQuantities[id - 1],
  techrec: (id) => `остановка ${id}`,
  safety: (id) => TabLi.safety[id - 1]?.name,
  elv: (id) => TabLi.elv[id - 1]?.name,
}

/** What people write or choose in the conclusion of an examination. */
const conclusionParts: Record<string, string | undefined> = {
  res_ub: 'результаты проверки УБ',
  res_isp: 'результаты испытаний',
  res_visual: 'результаты визуального контроля',
  res_assessment: 'вывод о соответствии',
  res_extend: 'срок продления',
  res_events: 'необходимые мероприятия',
  res_dop: 'дополнительные рекомендации',
}

/** The tables, each with those of its entries that it is about. */
function namesOf({ kind, olderKeys }: OpenProtocol, places: Place[]): string {
  const older = Object.values(olderKeys)
  const blocks = new Set(places.flatMap(([key = '']) => (older.includes(key) ? [] : key)))
  const tables = new Map<string, string[]>()
  for (const key of blocks) {
    const entries = places.flatMap(([block, ...entry]) =>
      block === key && entry.length ? entry.at(-1)! : [],
    )
    const nameOf = entryNames[key] ?? ((id) => kind?.catalogue.titleOf?.(key, id))
    const rows = entries.flatMap((id) => textIn(id) ?? conclusionParts[id] ?? nameOf(Number(id)) ?? [])
    for (const name of kind?.namesOf([key]) ?? [])
      tables.set(name, [...new Set([...(tables.get(name) ?? []), ...rows])])
  }
  return [...tables].map(([name, rows]) => (rows.length ? `${name} (${rows.join('; ')})` : name)).join(', ')
}

async function keepsOwn(protocol: OpenProtocol, places: Place[]): Promise<boolean> {
  const { visit } = protocol
  const names = namesOf(protocol, places)
  const answer = await visit.keep(
    ask({
      icon: 'warning',
      title: 'То же самое изменено и на другой странице',
      text: `${names}. Там протокол заполняет другой испытатель или Вы сами. Какие записи оставить? Остальные будут потеряны.`,
      // The first button takes an Enter that was meant for the table below.
      buttons: [
        { id: 'later', label: 'Решить позже', look: 'secondary' },
        { id: 'own', label: 'Отсюда', look: 'danger' },
        { id: 'theirs', label: 'Оттуда', look: 'danger' },
      ],
      outside: false,
      visit,
    }),
  )
  if (answer?.button !== 'own' && answer?.button !== 'theirs')
    throw new Undecided(
      `То же самое изменено и на другой странице: ${names}. Нажмите «Сохранить», чтобы выбрать, какие записи оставить.`,
    )
  return answer.button === 'own'
}
