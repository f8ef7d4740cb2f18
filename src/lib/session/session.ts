import { assetAddress, GConf } from '../config.ts'
import { cookieNames, deleteCookie } from '../cookies.ts'
import { forgetDialogs } from '../dialog/container.ts'
import { toast } from '../dialog/notice.ts'
import { mayLeave } from '../dialog/unsaved.ts'
import { whenSessionRefused } from '../server/failure.ts'
import { connection, header, post, quietly, useServer } from '../server/request.ts'
import { signal } from '../signal.ts'
import { fromBase64, toBase64 } from '../text/base64.ts'
import { returnPath } from './return.ts'
import { changedElsewhere, protectedStore } from './store.ts'

export interface Token {
  uid: number
  tokenid: number
  token: string
  /** The session's end as the server's date text; "0" once the session is locked. */
  lifetime: string
}

export interface User {
  id: number
  login?: string
  /** Surname, given name and patronymic. */
  fname: string
  name: string
  oname: string
  /** Position in the firm. */
  funct: string
  department?: number
  depname?: string
  /** 1 for an administrator. */
  adm?: number
  ava: string
  /** The folder that the user's picture is read from. */
  avaHref: string
  email?: string
  phone?: string
  /** Serial number of the certificate bound to the account, and whether there is one. */
  certs?: string
  certid?: boolean
  crm_settings?: string | { session?: Record<string, string>; [name: string]: unknown }
  [field: string]: unknown
}

/** API path → access level; `rx__` + path → the sub-rights granted there. */
export type Access = Record<string, unknown>

const noToken: Token = { uid: 0, tokenid: 0, token: '', lifetime: '0' }

const nobody = (): User => ({
  id: 0,
  fname: '',
  name: '',
  oname: '',
  funct: '',
  ava: 'ava.png',
  avaHref: assetAddress('images/'),
})

export const session = { token: { ...noToken }, user: nobody(), access: {} as Access }

const encoded = (text: string) => toBase64(new TextEncoder().encode(text))

const decoded = (text: string) => new TextDecoder().decode(fromBase64(text))

const usualPicture = 'ava.png'

function withPicture(user: User): User {
  return user.ava && user.ava !== usualPicture
    ? { ...user, avaHref: `${connection.url}images/users/` }
    : { ...user, ava: usualPicture, avaHref: assetAddress('images/') }
}

/** Each part of the session record and its long-lived copy. */
const records = {
  token: ['erm_token', 'erptn'],
  user: ['erm_user', 'erptun'],
  access: ['erm_access', 'erptna'],
} as const

export function keep<Part extends keyof typeof records>(part: Part, value: (typeof session)[Part]): void {
  const [name, mirror] = records[part]
  const text = JSON.stringify(value)
  protectedStore.set(name, text)
  protectedStore.set(mirror, encoded(text))
  session[part] = part === 'user' ? (withPicture(value as User) as (typeof session)[Part]) : value
}

function restoreFromMirror(): void {
  const mirrored = (name: string) => {
    const text = protectedStore.get(name)
    return text && decoded(text)
  }
  for (const [name, mirror] of Object.values(records)) {
    const text = mirrored(mirror)
    if (text) protectedStore.set(name, text)
  }
  const server = mirrored('erpsrv')
  if (server) useServer(server)
}

/** Takes up the stored session; true when there is one. */
export function restoreSession(): boolean {
  useServer(GConf.server || protectedStore.get('KVServer') || '')
  if (!protectedStore.get('erm_token') && protectedStore.get('erptn')) restoreFromMirror()
  const token = protectedStore.read<Token>('erm_token')
  if (!token) return false
  session.token = token
  session.user = withPicture(protectedStore.read<User>('erm_user') ?? nobody())
  session.access = protectedStore.read<Access>('erm_access') ?? {}
  useHeaders()
  return true
}

export function useHeaders(): void {
  const { uid, token, tokenid } = session.token
  if (uid && token && tokenid) Object.assign(header, { uid: String(uid), token, TokenID: String(tokenid) })
}

const shortestLifetime = 7

/** Whether the page may be used; the server alone decides whether the session has run out. */
export function isSignedIn(): boolean {
  const lifetime = protectedStore.read<Token>('erm_token')?.lifetime
  return session.token.uid !== 0 && String(lifetime ?? '').length >= shortestLifetime
}

export interface Credentials {
  server: string
  login: string
  password: string
  long: boolean
  /** Signed in by certificate: the login is the signature, the password the signed code. */
  etp: boolean
}

export interface SignInReply {
  token?: Token
  access?: Access
  user?: User
  lastChange?: string
}

const withoutSession = { as: 'json', headers: {} } as const

export async function signIn({ server, login, password, long, etp }: Credentials): Promise<void> {
  const fields = { login, pwd: encoded(password), long, etp }
  const reply = await post<SignInReply>(`${server}api/auth/gettoken`, fields, withoutSession)
  if (!reply.token?.token) throw new Error('Сервер не открыл сеанс')
  protectedStore.set('KVServer', server)
  protectedStore.set('erpsrv', encoded(server))
  useServer(server)
  if (reply.access) keep('access', reply.access)
  if (reply.user) keep('user', reply.user)
  if (reply.lastChange) protectedStore.set('erm_check', String(reply.lastChange))
  keep('token', reply.token)
  useHeaders()
  await protectedStore.saved()
}

/** The text that a certificate must sign to sign in. */
export const certificateChallenge = (server: string, sn: string) =>
  post<{ code?: string }>(`${server}api/auth/certAuth`, { sn }, withoutSession)

export const tellServer = () => {
  if (session.token.token) quietly(post('system/logout', {}, { keepalive: true }))
}

/** The session has been locked or refused; what ran for it ends. */
export const sessionClosed = signal()

function endToken(): void {
  sessionClosed.tell()
  tellServer()
  session.token = { ...session.token, lifetime: '0', token: '' }
  protectedStore.write('erm_token', session.token)
}

export async function lock(): Promise<void> {
  endToken()
  const query = location.hash.split('?')[1]
  await protectedStore.saved()
  location.hash = `#/auth/lock${query ? `?${query}` : ''}`
}

const showAccountScreen = (screen: 'lock' | 'login') =>
  location.replace(`#/auth/${screen}?from=#${returnPath(location.hash)}`)

const isOnAccountScreen = () => location.hash.startsWith('#/auth/')

/** The server refused the session: 401 asks for the password again, 419 for a new sign-in. */
whenSessionRefused((status, token = session.token.token) => {
  if (token !== session.token.token || isOnAccountScreen()) return
  if (token) endToken()
  showAccountScreen(status === 401 ? 'lock' : 'login')
  if (status === 401)
    toast('error', 'Для продолжения работы необходимо повторно ввести пароль', 'Необходимо авторизрваться')
})

/** The session goes on in this window after a sign-in in another one. */
export const sessionRenewed = signal()

/** A sign-in, a lock or a sign-out in another window holds here too. */
changedElsewhere.on((name) => {
  if (name !== 'erm_token') return
  const { uid, token } = session.token
  const stored = protectedStore.read<Token>('erm_token') ?? noToken
  if (stored.token === token && stored.uid === uid) return
  if (stored.token && uid && stored.uid !== uid) return location.reload()
  if (token) sessionClosed.tell()
  session.token = { ...stored }
  if (!isSignedIn()) return showAccountScreen(stored.uid ? 'lock' : 'login')
  restoreSession()
  sessionRenewed.tell()
  if (isOnAccountScreen()) location.replace(`#${returnPath(location.hash)}`)
})

export function forgetEverything(): void {
  forgetDialogs()
  session.token = { ...noToken }
  protectedStore.clear()
  localStorage.clear()
  sessionStorage.clear()
  cookieNames().forEach(deleteCookie)
}

export async function reload(): Promise<void> {
  GConf.ConfBack = false
  await protectedStore.saved()
  location.reload()
}

/** Ends the session; `send` tells the server too. The server's address stays for the next sign-in. */
export async function logout(send = true): Promise<void> {
  const server = protectedStore.get('KVServer')
  if (send) tellServer()
  forgetEverything()
  if (server) {
    protectedStore.set('KVServer', server)
    sessionStorage.setItem('KVServer', server)
  }
  GConf.ConfBack = false
  location.hash = '#'
  await reload()
}

/** The user's own sign-out. */
export const signOut = async () => (await mayLeave()) && logout()

export const isAdministrator = () => Number(session.user.adm ?? 0) > 0

export function rxAccess(path: string, sub: string): boolean {
  const granted = session.access[`rx__${path}`]
  return isAdministrator() || Object.values(granted ?? {}).includes(sub)
}

/** The user's level for a path: 0 without limits, false without access. */
export function access(path: string): unknown {
  if (isAdministrator()) return 0
  return Object.hasOwn(session.access, path) ? session.access[path] : false
}

/** Whether the rights cover an access key, as menu entries and marked elements carry it. */
export const covers = (key: string | null | undefined) =>
  !key || key === 'all' || isAdministrator() || Object.hasOwn(session.access, key)
