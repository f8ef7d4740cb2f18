import { html } from 'lit-html'
import { progressNotice } from '#lib/dialog/notice.ts'
import { ask, confirmed, tell } from '#lib/dialog/question.ts'
import type { ListFace } from '#lib/grid/screen.ts'
import { preference } from '#lib/preference.ts'
import { connection, post, quietly } from '#lib/server/request.ts'
import { session } from '#lib/session/session.ts'
import { readDate } from '#lib/text/dates.ts'
import type { Visit } from '#lib/visit.ts'
import type { ProtocolRow } from '../shared/protocols.ts'
import { FSASync, type LaboratoryAddress } from './connection/client.ts'
import { type RegistryProtocol, searchDrafts } from './drafts/search.ts'
import {
  afterRegistry,
  countLine,
  InRegistry,
  ItemFailure,
  relayRuns,
  runThrough,
  serverPath,
  showCount,
  tellNoneSelected,
  tellOutcome,
  unlessAnswered,
} from './run.ts'

type Created = { id?: number | string }

const noticeStays = 1500

const alone = relayRuns(() => tell('error', 'Ошибка!', 'Процедура публикации запущена'))

/** Ids of protocols that are in the registry, or may be, though our server still lists them as unsent. */
const unrecorded = preference<string[]>('kv-fgis-unrecorded', 'window', [])

const noteUnrecorded = ({ id }: ProtocolRow, isUnrecorded: boolean) => {
  const others = unrecorded.get().filter((one) => one !== String(id))
  unrecorded.set(isUnrecorded ? [...others, String(id)] : others)
}

const isNoted = ({ id }: ProtocolRow) => unrecorded.get().includes(String(id))

const nameOf = ({ id, prnum }: ProtocolRow) => (prnum ? `Протокол № ${prnum}` : `Протокол ${id}`)

/** Creates the selected protocols in the registry as drafts and stores their ids there. */
export const publish = (list: ListFace<ProtocolRow>) =>
  alone(async (signedIn) => {
    const rows = list.selected()
    if (!rows.length) return tellNoneSelected()
    if (!(await despiteDoubles(rows, signedIn)) || !(await despiteProblems(rows, signedIn))) return
    const address = (await FSASync.laboratory.labComp()).addresses?.at(-1)
    if (!address) return void tell('error', 'Ошибка!', 'Во ФГИС не указан адрес лаборатории')
    const notice = progressNotice('Выгрузка протоколов', { icon: 'fas fa-download' })
    const outcome = await runThrough(signedIn, {
      items: rows,
      name: nameOf,
      progress: (handled) => showCount(notice, handled, rows.length),
      async each(row) {
        const wasNoted = isNoted(row)
        // Should the window go before the answer comes, nobody knows whether the registry has it.
        noteUnrecorded(row, true)
        try {
          const fgisid = await createDraft(row, address)
          await afterRegistry(
            post(`${serverPath}/saveid`, { id: row.id, fgisid }, { isChange: true }),
            `создан во ФГИС под ID ${fgisid}, не отправляйте его повторно. На сервере это не записано`,
          )
          noteUnrecorded(row, false)
        } catch (failure) {
          if (failure instanceof InRegistry) list.deselect([row.id])
          else noteUnrecorded(row, wasNoted)
          throw failure
        }
        list.deselect([row.id])
      },
    })
    list.reload()
    setTimeout(notice.close, noticeStays)
    const counted = 'Успешно отправлено протоколов: '
    tellOutcome(outcome, { success: ['Готово!', countLine(counted, outcome)], counted })
  })

const dayOf = (date?: string) => readDate(String(date ?? '').slice(0, 10))

/** Numbers begin anew every year. */
const isSame = ({ prnum, pdate }: ProtocolRow, { protocolNumber, protocolDate }: RegistryProtocol) =>
  Boolean(prnum) && String(prnum) === String(protocolNumber) && dayOf(pdate) === dayOf(protocolDate)

/**
 * The registry doesn't notice a protocol that it has already, and "select all" ticks such a one again. What this window
 * has noted goes with a sign-out, and another window or colleague never had it, so the drafts are looked through too.
 */
async function despiteDoubles(rows: ProtocolRow[], visit: Visit): Promise<boolean> {
  const notice = progressNotice('Поиск протоколов среди черновиков ФГИС')
  const drafts = (await quietly(searchDrafts())) ?? []
  notice.close()
  const doubles = rows.filter((row) => isNoted(row) || drafts.some((draft) => isSame(row, draft)))
  if (!doubles.length) return true
  const answer = await ask({
    icon: 'warning',
    title: 'Эти протоколы уже могут быть во ФГИС',
    text: html`<ul class="list-failures" tabindex="0">${doubles.map((row) => html`<li>${nameOf(row)}</li>`)}</ul>
      <p class="mt-3 mb-0">Сначала поищите их среди черновиков: повторная отправка создаст дубликат.</p>`,
    buttons: [
      { id: 'no', label: 'Отмена' },
      { id: 'yes', label: 'Отправить повторно', look: 'danger' },
    ],
    visit,
  })
  return answer?.button === 'yes'
}

const hasScan = ({ hasScanProt, has_prot }: ProtocolRow) => String(hasScanProt ?? has_prot) !== '0'

async function despiteProblems(rows: ProtocolRow[], visit: Visit): Promise<boolean> {
  const withAddress = (state: string) => rows.filter(({ fgisadr }) => String(fgisadr) === state).length
  const problems = [
    { label: 'Нет информации: ', count: withAddress('0') },
    { label: 'Старая информация: ', count: withAddress('2') },
    { label: 'Не точный адрес: ', count: withAddress('1') },
    { label: 'Нет скана протокола: ', count: rows.filter((row) => !hasScan(row)).length, look: 'fs-5' },
  ].filter(({ count }) => count)
  if (!problems.length) return true
  return confirmed({
    title: 'Внимание! Есть проблемы с адресами:',
    text: html`${problems.map(
      ({ label, count, look = '' }) => html`<div class="text-danger ${look}">
        <i class="fas fa-triangle-exclamation" aria-hidden="true"></i> ${label}<b>${count}</b> шт.
      </div>`,
    )}`,
    yes: 'Продолжить',
    no: 'Отмена',
    visit,
  })
}

async function createDraft(row: ProtocolRow, address: LaboratoryAddress) {
  const { res: protocol } = await post<{ res?: { requisites?: object } }>(`${serverPath}/protget`, {
    id: row.id,
    labid: address.id,
    labadr: address.full_address,
  })
  if (!protocol) throw new ItemFailure('сервер не подготовил протокол')
  if (hasScan(row))
    protocol.requisites = {
      ...protocol.requisites,
      protocolScan: { id: await uploadScan(row), link: null, name: ' ' },
    }
  const draft = await unlessAnswered(
    FSASync.send<Created>({ url: 'api/v1/rpi/common/protocols', data: protocol }),
    'отправка могла состояться. Перед повторной проверьте черновики',
  )
  if (!draft?.id) throw new ItemFailure('ФГИС не приняла протокол')
  return draft.id
}

/** The relay fetches the scan from our server itself: the one request that carries the session. */
async function uploadScan({ id }: ProtocolRow) {
  const { token, uid, tokenid } = session.token
  const file = await FSASync.send<Created>({
    type: 'ScanProt',
    url: 'api/v1/storage/common/files',
    data: { id, token, uid, tokenid, api: connection.apiurl },
  })
  if (!file?.id) throw new ItemFailure('ФГИС не приняла скан')
  return file.id
}
