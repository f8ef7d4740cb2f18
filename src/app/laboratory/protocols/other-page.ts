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

/** For so long another page may overwrite a change without having seen it. Later it does so on purpose. */
const crossingTime = 30_000

/**
 * The same protocol may be open on another page, of a second tester or on the tester's own phone, and each page saves
 * the whole document. So before each save, the changes of the others are taken over.
 */
export class OtherPages {
  readonly #protocol: OpenProtocol
  /** This page's recent changes. */
  #latest: (Difference & { at: number })[] = []

  constructor(protocol: OpenProtocol) {
    this.#protocol = protocol
  }

  /** Also takes over the status and the header. Returns the text that the server holds now; `text` is the last known. */
  async pull(text: string, quiet: boolean, request: RequestOptions): Promise<string> {
    const protocol = this.#protocol
    const { document, defaults, olderKeys } = protocol
    const read = (one: string) => parsed(one, olderKeys)
    const decided = new Map<string, boolean>()
    const keepsOwn = (conflict: Difference) => decided.get(keyOf(conflict))
    for (;;) {
      const { record, kind, isFinished } = protocol
      const res = await readRecord(protocol, request)
      const stored = read(JSON.stringify(isFilled(res.pdata) ? res.pdata : {}))
      const [base, now] = [read(text), Date.now()]
      this.#latest = [
        ...this.#latest.filter(({ at }) => now - at < crossingTime),
        ...changesSince(base, document).map((one) => ({ ...one, at: now })),
      ]
      const tables = kind?.tables ?? []
      const conflicts = merge(document, stored, { base, defaults, latest: this.#latest, tables, keepsOwn })
      if (conflicts.length) {
        const isOwnKept = quiet ? undefined : await choose(protocol, conflicts)
        if (isOwnKept === undefined) throw stopped(undecided(namesOf(protocol, conflicts)))
        // Others may have saved while the user was deciding, so look again.
        for (const conflict of conflicts) decided.set(keyOf(conflict), isOwnKept)
        continue
      }
      const { pdata: _pdata, ...header } = res
      // A record that was changed here during the request is newer than the reply.
      if (protocol.record === record && !isSame({ ...record, ...header }, record))
        protocol.take(header, { adapts: false })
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

const namesOf = ({ kind }: OpenProtocol, conflicts: Difference[]) => [
  ...new Set(conflicts.map(({ place }) => kind?.nameOf(place) ?? '')),
]

function shown({ kind }: OpenProtocol, [table, row = '', field = '']: Place, value: unknown): string {
  const name = kind?.tables.find(({ key }) => key === table)?.codeName?.(Number(value), row, field)
  if (name) return name
  if (typeof value === 'boolean') return value ? 'да' : 'нет'
  if (typeof value === 'number') return withComma(value)
  return typeof value === 'string' && value ? value : '—'
}

/** Asks whether to keep this page's values; undefined when the user has closed the question. */
async function choose(protocol: OpenProtocol, conflicts: Difference[]): Promise<boolean | undefined> {
  const { visit } = protocol
  const line = (conflict: Difference) => html`<tr>
    <th scope="row">${namesOf(protocol, [conflict])}</th>
    ${[conflict.own, conflict.theirs].map((value) => html`<td>${shown(protocol, conflict.place, value)}</td>`)}
  </tr>`
  const answer = await visit.keep(
    ask({
      icon: 'warning',
      title: 'То же самое изменено и на другой странице',
      text: html`<table class="table text-start">
        <thead><tr><th></th><th scope="col">Здесь</th><th scope="col">Там</th></tr></thead>
        <tbody>${conflicts.map(line)}</tbody>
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
