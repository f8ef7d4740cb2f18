import { outside } from '#lib/config.ts'
import { ask, tell } from '#lib/dialog/question.ts'
import { askFields } from '#lib/form/ask.ts'
import * as field from '#lib/form/fields.ts'
import { parsed } from '#lib/server/request.ts'
import { sessionClosed } from '#lib/session/session.ts'
import { signal } from '#lib/signal.ts'
import { Visit } from '#lib/visit.ts'
import { type Cabinet, lastKey, readKey } from '../../shared/key.ts'
import { notConnected, RelayFailure, relayFailure } from './failure.ts'

interface RelayRequest {
  type?: 'post' | 'get' | 'delete' | 'ScanProt' | 'CHECK_KEY'
  /** The path in the registry, without a leading slash. */
  url?: string
  data?: object
  /** The token that `CHECK_KEY` checks. */
  key?: string
}

export interface LaboratoryAddress {
  id: number | string
  full_address: string
}

type LabInfo = { id: number | string }
type LabComp = { addresses?: LaboratoryAddress[] }

interface Laboratory {
  /** Its entry among the accredited persons. */
  labInfo(): Promise<LabInfo>
  /** Its company record. */
  labComp(): Promise<LabComp>
}

/** Loads once, and again after a failure. */
function untilLoaded<T>(load: () => Promise<T>): () => Promise<T> {
  let loading: Promise<T> | undefined
  return () =>
    (loading ??= load().catch((failure) => {
      loading = undefined
      throw failure
    }))
}

const defaultAddress = 'http://127.0.0.1:8020'
const keyCheckPeriod = 60_000
const freshFor = 180_000

function registryHost(): string {
  const address = outside('accreditationRegistry')
  return URL.canParse(address) ? new URL(address).host : ''
}

/** The connection to the registry through the relay, an HTTP program on the user's machine. */
class FSASyncClass {
  readonly ip = outside('registryRelay') || defaultAddress
  /** The version of the request format. */
  readonly vers = 18
  /** Which organisation of the key the client works for. */
  readonly att = 0
  /** Kept after a disconnect, so that a running command can go on. */
  params: { lk: Cabinet; token: string; lastCheck: number } = { lk: {}, token: '', lastCheck: 0 }
  state: 'new' | 'connecting' | 'connected' | 'disconnected' = 'new'
  /** The registry has confirmed the organisation of the key. */
  isLaboratoryFound = false
  readonly changed = signal()
  /** A new key was accepted. */
  readonly connected = signal()
  /** Lasts from a key's entry to the next key or a disconnect; the timer and late replies end with it. */
  #connection = new Visit()
  #report = new Visit()
  laboratory = this.getAtt()

  isConnected(): boolean {
    return this.state === 'connected'
  }

  get organisation() {
    return this.params.lk.orgs?.[this.att]
  }

  toogle(): void {
    if (this.isConnected()) this.disconnect()
    else this.connect()
  }

  async connect(): Promise<void> {
    const answer = await askFields({
      title: 'Введите ключ подключения',
      fields: [field.text('key', 'Ключ')],
      presets: { key: (await lastKey.get()) ?? '' },
      ready: (form) => Object.assign(form.field('key') ?? {}, { autocapitalize: 'off', autocomplete: 'off' }),
      yes: 'Подключиться',
    })
    const text = String(answer?.key ?? '').trim()
    if (!text) return
    const key = readKey(text)
    if (!key) return void tell('error', 'Ошибка!', 'Не корректный ключ!')
    this.params = { lk: key.lk ?? {}, token: key.key ?? '', lastCheck: 0 }
    this.#restart('connecting')
    this.laboratory = this.getAtt()
    this.#connection.every(keyCheckPeriod, () => this.checkToken(text))
    await this.checkToken(text)
  }

  async checkToken(keyText: string): Promise<void> {
    const { token } = this.params
    if (!token) return
    const isValid = await this.send({ type: 'CHECK_KEY', key: token }, this.#connection)
    const isFirst = isValid && !this.isConnected()
    if (isValid) {
      this.params.lastCheck = Date.now()
      this.state = 'connected'
    }
    this.changed.tell()
    if (!isFirst) return
    this.connected.tell()
    await Promise.all([lastKey.set(keyText), this.laboratory.labComp()])
  }

  disconnect(): void {
    this.params.lastCheck = 0
    this.#restart('disconnected')
  }

  /** Whether a command may start; tells the user when not. */
  api(): boolean {
    if (!this.isConnected()) tell('error', 'Ошибка!', notConnected)
    return this.isConnected()
  }

  LastCheckStatus(): boolean {
    return this.isConnected() && Date.now() - this.params.lastCheck < freshFor
  }

  /** The laboratory's records in the registry; a failure of the second leaves the first in use. */
  getAtt(): Laboratory {
    const connection = this.#connection
    const labInfo = untilLoaded(async () => {
      const found = await this.send<{ items?: LabInfo[] }>({
        url: 'api/v1/ral/common/showcases/get',
        data: { columns: [{ name: 'regNumber', search: this.organisation?.documentNumber, type: 0 }] },
      })
      const entry = found?.items?.[this.att]
      if (!entry) {
        if (connection.alive) this.disconnect()
        throw new RelayFailure('Лаборатория с номером аккредитации из ключа во ФГИС не найдена', true)
      }
      this.isLaboratoryFound ||= connection.alive
      this.changed.tell()
      return entry
    })
    const labComp = untilLoaded(async () => {
      const url = `api/v1/ral/common/companies/${(await labInfo()).id}`
      return (await this.send<LabComp>({ type: 'get', url })) ?? {}
    })
    return { labInfo, labComp }
  }

  /** Returns the registry's reply or throws a `RelayFailure`, which is reported unless it is caught. */
  async send<T>(request: RelayRequest, visit?: Visit): Promise<T | null> {
    const connection = this.#connection
    try {
      const reply = this.#exchange(request)
      return (await (visit?.keep(reply) ?? reply)) as T | null
    } catch (failure) {
      if (failure instanceof RelayFailure && failure.disconnects && connection.alive) this.disconnect()
      throw failure
    }
  }

  /** Replaces the last report, because the key check may fail every minute. */
  report({ message }: RelayFailure): void {
    this.#report.end()
    this.#report = new Visit()
    ask({ icon: 'error', title: 'Ошибка', text: message, visit: this.#report })
  }

  async #exchange(request: RelayRequest): Promise<unknown> {
    const { lk, token } = this.params
    const orgId = this.organisation?.id
    if (!orgId) throw new RelayFailure('В ключе подключения не указана организация', true)
    const headers = [
      `Authorization: Bearer ${token}`,
      `lkId: ${lk.id}`,
      `orgId: ${orgId}`,
      'Accept: application/json, text/plain, */*',
      `Host: ${registryHost()}`,
    ]
    const response = await fetch(`${this.ip}/api.php`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ headers, url: '', data: {}, type: 'post', ...request, vers: this.vers }),
    }).catch(() => undefined)
    const reply = parsed((await response?.text().catch(() => '')) ?? '')
    if (!response?.ok || reply === undefined) throw relayFailure(response?.status ?? 0, reply?.mess)
    return reply
  }

  #restart(state: 'connecting' | 'disconnected'): void {
    this.#connection.end()
    this.#connection = new Visit()
    this.state = state
    this.isLaboratoryFound = false
    this.changed.tell()
  }
}

export const FSASync = new FSASyncClass()

// The key is personal: nobody is to use it while the window waits for its user.
sessionClosed.on(() => FSASync.state === 'new' || FSASync.disconnect())

window.addEventListener('unhandledrejection', (event) => {
  if (!(event.reason instanceof RelayFailure)) return
  event.preventDefault()
  FSASync.report(event.reason)
})
