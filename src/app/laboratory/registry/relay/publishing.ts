/*
 * Sends the ticked protocols to the registry one after another and records on our server the id
 * each draft gets. Before the run the user confirms possible doubles and known problems; then a
 * row is prepared by our server, its scan is uploaded, the draft is created and the id is saved.
 * Notes kept for this window mark protocols that may be in the registry without our server
 * knowing, and a later send asks about them first.
 */
import { html } from 'lit-html'
import { progressNotice } from '#lib/dialog/notice.ts'
import { confirmed, tell } from '#lib/dialog/question.ts'
import type { ListFace } from '#lib/grid/screen.ts'
import { connection, post } from '#lib/server/request.ts'
import { session } from '#lib/session/session.ts'
import type { Visit } from '#lib/visit.ts'
import { confirmDoubles, isUnrecorded, nameOf, noteUnrecorded } from '../shared/doubles.ts'
import type { ProtocolRow } from '../shared/protocols.ts'
import { FSASync, type LaboratoryAddress } from './connection/client.ts'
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

/** Creates the selected protocols in the registry as drafts and stores their ids there. */
export const publish = (list: ListFace<ProtocolRow>) =>
  alone(async (signedIn) => {
    const rows = list.selected()
    if (!rows.length) return tellNoneSelected()
    if (!(await confirmDoubles(rows, signedIn)) || !(await confirmProblems(rows, signedIn))) return
    // The last address in the list is used, and all protocols of the run go out with it.
    const address = (await FSASync.laboratory.labComp()).addresses?.at(-1)
    if (!address) return void tell('error', 'Ошибка!', 'Во ФГИС не указан адрес лаборатории')
    const notice = progressNotice('Выгрузка протоколов', { icon: 'fas fa-download' })
    const outcome = await runThrough(signedIn, {
      items: rows,
      name: nameOf,
      progress: (handled) => showCount(notice, handled, rows.length),
      async each(row) {
        // Kept for the failure below: a protocol that was noted before this attempt must stay
        // noted even if this attempt created nothing.
        const wasNoted = isUnrecorded(row.id)
        // If the window is closed before the reply, nobody knows whether the registry has it.
        noteUnrecorded(row.id, true)
        try {
          const fgisid = await createDraft(row, address)
          await afterRegistry(
            post(`${serverPath}/saveid`, { id: row.id, fgisid }, { isChange: true }),
            `создан во ФГИС под ID ${fgisid}, не отправляйте его повторно. На сервере это не записано`,
          )
          // Cleared only after the id is saved; from here our server knows about the draft.
          noteUnrecorded(row.id, false)
        } catch (failure) {
          // InRegistry means that the draft exists or may exist, so the note stays and the row is
          // unticked to keep it out of the next send. After any other failure the row stays ticked
          // for another try and the note returns to its former state.
          if (failure instanceof InRegistry) list.deselect([row.id])
          else noteUnrecorded(row.id, wasNoted)
          // Without this runThrough would count the row as sent.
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

/**
 * Only 0 or "0" means that there is no scan. has_prot counts only when hasScanProt is null or
 * undefined, and when both are missing the protocol is taken to have one.
 */
const hasScan = ({ hasScanProt, has_prot }: ProtocolRow) => String(hasScanProt ?? has_prot) !== '0'

async function confirmProblems(rows: ProtocolRow[], visit: Visit): Promise<boolean> {
  const withAddress = (state: string) => rows.filter(({ fgisadr }) => String(fgisadr) === state).length
  // A row may be counted in two lines: with fgisadr 0 and no scan it adds to the first and to the
  // last. Lines with a count of zero are dropped, and if none remain nothing is asked.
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

/**
 * The order matters: the scan goes up first because its id belongs in the requisites of the draft.
 * Only the creation is wrapped in unlessAnswered, since a lost reply there may hide a draft that
 * was made, while a failure in an earlier step means that none was requested.
 */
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
  // A reply without an id counts as a refusal, not as InRegistry, so publish leaves the row
  // ticked.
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
  // Stops the protocol before its draft is requested, so it isn't created without the scan it
  // should have.
  if (!file?.id) throw new ItemFailure('ФГИС не приняла скан')
  return file.id
}
