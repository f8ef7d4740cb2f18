import { html } from 'lit-html'
import { ask } from '#lib/dialog/question.ts'
import { post, RequestFailure, type RequestOptions } from '#lib/server/request.ts'
import { pageStatuses, Status } from '../codes.ts'
import { byContent, isSame } from './document/by-content.ts'
import { isFilled, parsed } from './document/document.ts'
import { changesSince, type Difference, merge, type Place } from './document/merging.ts'
import type { OpenProtocol } from './open-protocol.ts'
import { hasChanged, merged, type ProtocolRecord, protocols } from './record.ts'
import { withComma } from './tables/measurements/readings.ts'

const title = 'Изменения не записаны'

/** A save that must not go on; it is reported like a refusal of the server. */
const stopped = (mess: string) => new RequestFailure(200, '', { title, mess })

/** For so long after a change the save of a page that hasn't seen it may take it back. Later that is meant. */
const longestCrossing = 30_000

/**
 * A second tester fills the same protocol on a page of his own, or the first one does so on his phone, and each page sends
 * the document whole. So before this one does, what others have changed comes into it.
 */
export class OtherPages {
  readonly #protocol: OpenProtocol
  /** What has been changed on this page lately. */
  #latest: (Difference & { at: number })[] = []

  constructor(protocol: OpenProtocol) {
    this.#protocol = protocol
  }

  /** Brings in also the status and the header. Gives the text that the server holds; `text` is what it held before. */
  async bringIn(text: string, quiet: boolean, request: RequestOptions): Promise<string> {
    const protocol = this.#protocol
    const { document, fresh, olderKeys } = protocol
    const read = (one: string) => parsed(one, olderKeys)
    const decided = new Map<string, boolean>()
    const keepsOwn = (dispute: Difference) => decided.get(keyOf(dispute))
    for (;;) {
      const { record, kind, isFinished } = protocol
      const res = await readRecord(protocol, request)
      const stored = read(JSON.stringify(isFilled(res.pdata) ? res.pdata : {}))
      const [known, now] = [read(text), Date.now()]
      this.#latest = [
        ...this.#latest.filter(({ at }) => now - at < longestCrossing),
        ...changesSince(known, document).map((one) => ({ ...one, at: now })),
      ]
      const tables = kind?.tables ?? []
      const disputes = merge(document, stored, { known, fresh, latest: this.#latest, tables, keepsOwn })
      if (disputes.length) {
        const isOwnKept = quiet ? undefined : await choose(protocol, disputes)
        if (isOwnKept === undefined) throw stopped(undecided(namesOf(protocol, disputes)))
        // The answer may have taken its time, and others may have saved since.
        for (const dispute of disputes) decided.set(keyOf(dispute), isOwnKept)
        continue
      }
      const { pdata: _pdata, ...header } = res
      // What this page has changed since it asked is newer than the answer.
      if (protocol.record === record && !isSame({ ...record, ...header }, record))
        protocol.take(header, { follows: false })
      if (isSame(byContent(document), byContent(stored))) return JSON.stringify(document)
      if (protocol.isFinished && !isFinished) throw stopped(finished(protocol.record))
      return JSON.stringify(stored)
    }
  }
}

async function readRecord(
  { id, record }: OpenProtocol,
  request: RequestOptions,
): Promise<Partial<ProtocolRecord>> {
  const { res } = await post<{ res?: Partial<ProtocolRecord> }>(`${protocols}/info`, { id }, request)
  if (!res?.id) throw stopped('Сервер не нашёл протокол.')
  const now = merged(record, res)
  if (now.status === Status.new || hasChanged(now, record, 'gost', 'tdate'))
    throw stopped('Протокол начат заново: изменились дата испытаний или ГОСТ. Обновите страницу.')
  return res
}

const finished = ({ status }: ProtocolRecord) =>
  `Протокол уже в статусе «${pageStatuses.get(status)?.label}». Проверьте его и нажмите «Сохранить», если изменения нужны.`

const undecided = (names: string[]) =>
  `То же самое изменено и на другой странице: ${names.join('; ')}. Нажмите «Сохранить», чтобы выбрать, что останется.`

const keyOf = ({ place, own, theirs }: Difference) => JSON.stringify([place, own, theirs])

const namesOf = ({ kind }: OpenProtocol, disputes: Difference[]) => [
  ...new Set(disputes.map(({ place }) => kind?.nameOf(place) ?? '')),
]

function shown({ kind }: OpenProtocol, [table, row = '', field = '']: Place, value: unknown): string {
  const name = kind?.tables.find(({ key }) => key === table)?.codeName?.(Number(value), row, field)
  if (name) return name
  if (typeof value === 'boolean') return value ? 'да' : 'нет'
  if (typeof value === 'number') return withComma(value)
  return typeof value === 'string' && value ? value : '—'
}

/** Whether the own values stay; nothing when the user has closed the question. */
async function choose(protocol: OpenProtocol, disputes: Difference[]): Promise<boolean | undefined> {
  const { visit } = protocol
  const line = (dispute: Difference) => html`<tr>
    <th scope="row">${namesOf(protocol, [dispute])}</th>
    ${[dispute.own, dispute.theirs].map((value) => html`<td>${shown(protocol, dispute.place, value)}</td>`)}
  </tr>`
  const answer = await visit.keep(
    ask({
      icon: 'warning',
      title: 'То же самое изменено и на другой странице',
      text: html`<table class="table text-start">
        <thead><tr><th></th><th scope="col">Здесь</th><th scope="col">Там</th></tr></thead>
        <tbody>${disputes.map(line)}</tbody>
      </table>`,
      buttons: [
        { id: 'own', label: 'Оставить как здесь' },
        { id: 'theirs', label: 'Взять оттуда', look: 'secondary' },
      ],
      outside: false,
      visit,
    }),
  )
  if (answer?.button === 'own' || answer?.button === 'theirs') return answer.button === 'own'
}
