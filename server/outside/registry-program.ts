/*
 * Answers the laboratory's windows as the registry program over a WebSocket, reading and changing
 * the firm's registry records. A window connects with a code and a session token, and `take` lets
 * its other commands through only while both the connection and the session hold. `answer` then
 * sends a list or hands the command to `runBatch`, which applies one handler to each id and
 * reports progress. Replies carry no request number: the page tells them apart by `cmd`, and batch
 * progress by `messID`.
 */
import type { AddressInfo } from 'node:net'
import { setTimeout as pause } from 'node:timers/promises'
import { type WebSocket, WebSocketServer } from 'ws'
import { Refusal } from '../engine/definition/definitions.ts'
import type { Firm } from '../engine/firm.ts'
import { uidOfToken } from '../engine/sessions.ts'
import { Status } from '../modules/laboratory/codes.ts'
import { instruments } from '../modules/laboratory/instruments/instruments.ts'
import { refusal } from '../modules/laboratory/protocols/protocols.ts'
import {
  registryDrafts,
  registryEmployees,
  registryEquipment,
  registryProtocols,
  requisitesOf,
} from '../modules/laboratory/registry/federal.ts'
import { otherData, recordReported } from '../modules/laboratory/registry/lists.ts'
import {
  AddressState,
  addressState,
  demandApproved,
  importInstrument,
  recordDraft,
  recordPublished,
  recordRemoved,
  setAddressState,
} from '../modules/laboratory/registry/records.ts'
import type { OutsidePiece } from './pieces.ts'

type Id = number | string

/**
 * Comes straight from JSON, so the types are not checked. `code` and `head` belong to `connect`,
 * `limit` to `getDrafts`, `messID` and `list` to the batches.
 */
interface Command {
  cmd: string
  code?: string
  head?: { token?: string }
  limit?: number
  messID?: string
  list?: Id[]
}

type Send = (message: { cmd: string; [field: string]: unknown }) => void

const info = { name: 'Испытательная лаборатория «Лифт-Эксперт»', number: 'RA.RU.21ЛЭ01' }
/**
 * Milliseconds before each batch item and before the drafts: a batch of 20 takes at least 3
 * seconds.
 */
const pace = 150

/**
 * A missing record gives undefined, which is not 0 either, so it is refused just like a published
 * one.
 */
function demandDraft(firm: Firm, id: Id): number {
  if (firm.table(registryProtocols).find(Number(id))?.published !== 0) throw refusal('Черновик не найден')
  return Number(id)
}

/** What a batch does with one of its items; a `Refusal` fails that item alone. */
const batches: Record<string, (id: Id, firm: Firm, send: Send) => void> = {
  updateAddress(id, firm, send) {
    const isFound = addressState(firm, Number(id)) !== AddressState.inexact
    if (isFound) setAddressState(firm, Number(id), AddressState.current)
    // Sent before the refusal, so the page can mark the address as not found while the batch still
    // counts a problem.
    send({ cmd: 'updAddress', list: { [id]: isFound } })
    if (!isFound) throw refusal('Дом не найден в справочнике ФГИС')
  },
  sendProt(id, firm, send) {
    // Comes first, so a protocol that is not approved leaves no draft behind.
    demandApproved(firm, Number(id))
    // The new registry record's id is noted against the protocol. The message below carries the
    // protocol's own id, whereas `publicPro` and `removeProt` take the id of the registry record.
    recordDraft(firm, Number(id), firm.table(registryProtocols).add(requisitesOf(firm, Number(id))).id)
    send({ cmd: 'changeIco', tab: 'FGISProList', id, col: 'status', val: Status.sent })
  },
  publicPro(id, firm, send) {
    // `demandDraft` runs before the change, so publishing the same draft twice is refused.
    firm.table(registryProtocols).change(demandDraft(firm, id), { published: 1 })
    recordPublished(firm, Number(id))
    send({ cmd: 'removeRow', tab: 'FGISdraftList', id })
  },
  removeProt(id, firm, send) {
    firm.table(registryProtocols).remove(demandDraft(firm, id))
    recordRemoved(firm, Number(id))
    send({ cmd: 'removeRow', tab: 'FGISdraftList', id })
  },
  sendOtherData(id, firm, send) {
    const entry = otherData(firm).find((one) => one.id === Number(id))
    // Two cases are refused: an entry without `fid` has no link to the registry, and an id no
    // longer in the list counts as already sent.
    if (!entry?.fid) throw refusal(entry ? 'Нет привязки к записи во ФГИС' : 'Уже отправлено')
    recordReported(firm, entry.id)
    send({ cmd: 'removeRow', tab: 'FGISOtherList', id })
  },
  importSI(id, firm, send) {
    try {
      const record = registryEquipment().find((one) => one.id === Number(id))
      if (!record) throw refusal('СИ не найдено во ФГИС')
      importInstrument(firm, record)
      send({ cmd: 'SISuccessImportFSA', id })
    } catch (failure) {
      // The page gets a message of its own about the instrument, and the rethrown refusal puts it
      // among the batch's problems too.
      if (failure instanceof Refusal) send({ cmd: 'SIErrorImportFSA', id, title: failure.message })
      throw failure
    }
  },
}

/**
 * Items run one after another, in list order. A refusal is noted and the batch goes on; any other
 * failure ends it.
 */
async function runBatch({ cmd, messID, list = [] }: Command, firm: Firm, send: Send): Promise<void> {
  const { resets } = firm
  const show = (change: object) => send({ cmd: 'editMessage', messID, ...change })
  const problems: string[] = []
  for (const [place, id] of list.entries()) {
    await pause(pace, undefined, { ref: false })
    // The firm's data may be reset during a pause. The remaining ids would then refer to other
    // data, so the batch stops without a closing message.
    if (firm.resets !== resets) return
    try {
      batches[cmd]?.(id, firm, send)
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure
      // The text is shown as markup, and `Number` keeps anything but a number or NaN out of the
      // id.
      problems.push(`<br><b>ID ${Number(id)}</b>: ${failure.message}`)
    }
    // With 4 items of which the second failed, after the third this reads 2 of 4, while `proc` is
    // 75: the bar counts failed items too.
    const mess = `Готово ${place + 1 - problems.length} из ${list.length}.${problems.join('')}`
    show({ mess, proc: Math.round(((place + 1) * 100) / list.length) })
  }
  // An empty list goes straight to the success message.
  if (problems.length)
    show({ title: 'Выполнено не всё', color: 'warning', ico: 'fas fa-triangle-exclamation' })
  else show({ title: 'Выполнено', color: 'success', ico: 'fas fa-circle-check', hide: 3000 })
}

async function answer(command: Command, firm: Firm, send: Send): Promise<void> {
  switch (command.cmd) {
    case 'getStaff':
      return send({ cmd: 'StaffListFSA', list: registryEmployees() })
    case 'getEquipments':
      return send({ cmd: 'SIListFSA', list: registryEquipment() })
    case 'importEquipments': {
      // `fgisid` is turned into a number to match the registry's ids; instruments already bound
      // are left out of the import list.
      const bound = new Set([...firm.table(instruments)].map(({ fgisid }) => Number(fgisid)))
      return send({ cmd: 'SIImportFSA', list: registryEquipment().filter(({ id }) => !bound.has(id)) })
    }
    case 'getDrafts':
      send({ cmd: 'getDrafts', status: 'loading' })
      await pause(pace, undefined, { ref: false })
      // Without a limit `slice` returns all the rows.
      return send({ cmd: 'getDrafts', status: 'loaded', rows: registryDrafts(firm).slice(0, command.limit) })
    default:
      // `hasOwn` keeps inherited names such as `toString` from passing as a batch. An unknown
      // command gets no reply.
      if (Object.hasOwn(batches, command.cmd)) await runBatch(command, firm, send)
  }
}

/** Each window has a session of its own with the registry: any key without blanks opens it for a signed-in user. */
function serve(window: WebSocket, firm: Firm): void {
  const send: Send = (message) => window.send(JSON.stringify(message))
  let isConnected = false
  let token = ''

  // The token is checked again for each command, because the session can end after `connect`.
  async function take(command: Command): Promise<void> {
    const { cmd, code = '', head } = command
    if (cmd === 'connect') {
      token = head?.token ?? ''
      // A failed `connect` also closes the connection that was open before.
      isConnected = /^\S+$/.test(code) && uidOfToken(firm, token) > 0
    }
    if (cmd === 'connect' || cmd === 'getStatus')
      send({ cmd: 'changeStatus', connect: isConnected, ...(isConnected && { info }) })
    else if (!isConnected) send({ cmd: 'error', mess: 'Нет подключения ко ФГИС' })
    else if (uidOfToken(firm, token) > 0) await answer(command, firm, send)
    else send({ cmd: 'error', mess: 'Сеанс работы с сервером завершен' })
  }

  // Text frames are ignored. Commands are not queued, so a window can ask for lists while its
  // batch is running.
  window.on('message', async (data, isBinary) => {
    try {
      if (isBinary) await take(JSON.parse(String(data)))
    } catch (failure) {
      // Without this catch a bad frame or a failed command would be an unhandled rejection.
      send({ cmd: 'error', mess: String(failure) })
    }
  })
}

/** The program that works with the registry on the user's behalf: binary frames in, text frames out. */
export async function registryProgram(firm: Firm): Promise<OutsidePiece> {
  const server = new WebSocketServer({ host: '127.0.0.1', port: 0 })
  await new Promise((resolve) => server.once('listening', resolve))
  server.on('connection', (window) => serve(window, firm))
  return {
    // The port is read when asked for, which is after the wait for `listening`.
    names: () => ({ registryProgram: `ws://127.0.0.1:${(server.address() as AddressInfo).port}` }),
    close() {
      for (const window of server.clients) window.terminate()
      server.close()
    },
  }
}
