import { html } from 'lit-html'
import { clipboardText } from '#lib/device/clipboard.ts'
import type { ExtensionEvent } from '#lib/device/extension.ts'
import {
  connectProgram,
  isProgramOpen,
  type ProgramEvents,
  tellProgram,
} from '#lib/device/registry-program.ts'
import { tell } from '#lib/dialog/question.ts'
import { askFields } from '#lib/form/ask.ts'
import * as field from '#lib/form/fields.ts'
import { ChangeTitle } from '#lib/page/header.ts'
import { expose } from '#lib/registry.ts'
import { extension, toExten } from '#lib/server/push/sync-extension.ts'
import { connection, headerRecord } from '#lib/server/request.ts'
import { sessionClosed } from '#lib/session/session.ts'
import { isConnectionKey, lastKey } from '../shared/key.ts'
import { abandonBatches, editMessage, showError } from './notices.ts'
import { changeIco, removeRow, setData } from './rows.ts'
import { enterPhase, registry } from './state.ts'

// Written as a method, so that a handler may say which fields its own message has.
type Handler = { handle(message: object): unknown }['handle']

const pauseBeforeAskingExtension = 100
const pauseBeforeKey = 200

/** What the program's messages do, by `cmd`; the page and its dialogs add their own. */
const mess: Record<string, Handler> = {
  changeStatus,
  error: showError,
  editMessage,
  changeIco,
  setData,
  removeRow,
  log: ({ log }: { log?: unknown }) => console.log(log),
}

const events: ProgramEvents = {
  opened: () => KVFS.send({ cmd: 'getStatus' }),
  failed: () => tell('error', 'Ошибка подключения!', 'Не запущен сервер Korvim Sync v.2.0'),
  closed() {
    enterPhase('failed')
    abandonBatches()
    if (!document.getElementById('list-fgiswaite'))
      ChangeTitle({ d: html`Подключение: <b class="text-danger">отсутствует</b>` })
  },
  received: (message) => Object.hasOwn(mess, message.cmd) && mess[message.cmd]?.(message),
}

/** The client of the sync program. */
export const KVFS = expose('KVFS', {
  mess,
  /** Whether to ask the extension for a key the next time that the program has no session. */
  auto: true,
  get status(): boolean {
    return registry.isConnected()
  },
  send: tellProgram,
  /** Over an open connection it asks for a key again. */
  connect(): void {
    if (isProgramOpen()) return void changeStatus({})
    // Messages of a socket that is still closing are ignored, so its batches end here.
    abandonBatches()
    enterPhase('connecting')
    connectProgram(events)
  },
})

export function connectByUser(): void {
  KVFS.auto = true
  KVFS.connect()
}

export const noConnection = { title: 'Ошибка!', mess: 'Отсутствует подключение с Korvim Sync' }

/** False, and the user is told, while the program has no session with the registry. */
export function requireConnection(): boolean {
  const isReady = KVFS.status && isProgramOpen()
  if (!isReady) tell('error', noConnection.title, noConnection.mess)
  return isReady
}

/** After a lock the program holds a token that the server refuses; it needs the new one before it can work. */
let hasEndedSession = false

sessionClosed.on(() => {
  if (registry.phase() === 'idle') return
  hasEndedSession = true
  enterPhase('failed')
})

function changeStatus({
  connect,
  info,
}: {
  connect?: boolean
  info?: { name?: string; number?: string }
}): void {
  if (connect && !hasEndedSession) {
    const { name, number } = info ?? {}
    enterPhase('connected')
    ChangeTitle({ d: html`<span class="text-success">${name}: ${number}</span>` })
    if (extension.id) tell('success', 'Подключено!', html`${name}<br />Аттестат аккредитации: ${number}`)
    return
  }
  enterPhase(KVFS.auto || !extension.id ? 'connecting' : 'failed')
  ChangeTitle({ d: html`<span class="text-danger">отключен</span>` })
  if (KVFS.auto) setTimeout(toExten, pauseBeforeAskingExtension, { cmd: 'connectToFGIS' })
  KVFS.auto = false
  if (!extension.id) askForKey()
}

let isAskingForKey = false

async function askForKey(): Promise<void> {
  if (isAskingForKey) return
  isAskingForKey = true
  const answer = await askFields({
    title: 'Подключение ко ФГИС',
    fields: [field.text('code', 'Введите ключ подключения:')],
    yes: 'Подключиться',
    async ready(form) {
      const input = form.field('code')!
      for (const label of input.labels ?? []) label.htmlFor = 'fsaGenKey'
      Object.assign(input, { id: 'fsaGenKey', autocapitalize: 'off', autocomplete: 'new-password' })
      // The browser may keep the clipboard waiting for the user's permission.
      const stored = (await lastKey.get()) ?? ''
      input.value ||= stored
      const copied = await clipboardText()
      if (isConnectionKey(copied) && input.value === stored) input.value = copied
    },
  }).finally(() => {
    isAskingForKey = false
  })
  if (answer?.code) sendKey(String(answer.code))
  else if (!KVFS.status) enterPhase('failed')
}

/** The only message that gives the program the user's session. */
function sendKey(code: string): void {
  lastKey.set(code)
  if (KVFS.send({ cmd: 'connect', code, head: headerRecord(), api: connection.apiurl }))
    hasEndedSession = false
  else tell('error', noConnection.title, noConnection.mess)
}

extension.FGIS_Key = ({ key }: ExtensionEvent & { key?: string }) => {
  if (key && !KVFS.status && isProgramOpen()) setTimeout(sendKey, pauseBeforeKey, key)
}
