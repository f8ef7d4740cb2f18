import { mayLeave } from '../dialog/leaving.ts'
import { toast } from '../dialog/notice.ts'
import { whenSessionRefused } from '../server/failure.ts'
import { post, RequestFailure } from '../server/request.ts'
import {
  close,
  currentSignIn,
  endTokens,
  followOthers,
  isOnAccountScreen,
  isSomebodyElse,
  put,
  resetBrowser,
  session,
  showAccountScreen,
  startAnew,
  storedSignIn,
} from './current.ts'
import { claimWindow, protectedStore } from './store.ts'
import {
  encoded,
  entriesOf,
  type Granted,
  locked,
  ownerOf,
  type SignInReply,
  signedIn,
  signedOut,
} from './transitions.ts'

export {
  isOnPublicPage,
  isSignedIn,
  keep,
  restoreSession,
  session,
  sessionClosed,
  sessionRenewed,
  useHeaders,
} from './current.ts'
export type { Access, SignInReply, User } from './transitions.ts'

export interface Credentials {
  server: string
  login: string
  password: string
  long: boolean
  /** Signed in by certificate: `login` is the signature, `password` the signed code. */
  etp: boolean
}

const withoutSession = { as: 'json', headers: {} } as const

/** A reply without a token is a refusal, which may have a reason. */
export function granted(reply: (SignInReply & { mess?: string }) | null): Granted {
  if (reply?.token?.token) return { ...reply, token: reply.token }
  throw new RequestFailure(200, '', { ...reply, mess: reply?.mess || 'Сервер не открыл сеанс' })
}

/** If another user signs in, the window is reloaded and the promise never settles. */
export async function signIn({ server, login, password, long, etp }: Credentials): Promise<void> {
  const fields = { login, pwd: encoded(password), long, etp }
  const grant = granted(await post(`${server}api/auth/gettoken`, fields, withoutSession))
  const before = storedSignIn()
  const { next, ends } = signedIn(before, server, grant)
  const isAnotherUser = isSomebodyElse(next)
  if (isAnotherUser || isSomebodyElse(next, ownerOf(before))) {
    const isStored = await resetBrowser(entriesOf(next))
    if (isAnotherUser) return startAnew(isStored ? ends : [...ends, next])
  }
  put(next)
  await protectedStore.saved()
  // The new session is stored before the old token ends: other windows would otherwise take the refusal for the end of
  // their session.
  endTokens(ends)
  await claimWindow()
}

/** The text that the user signs with his certificate to sign in. */
export const certificateChallenge = (server: string, sn: string) =>
  post<{ code?: string }>(`${server}api/auth/certAuth`, { sn }, withoutSession)

export async function lock(): Promise<void> {
  close(locked(currentSignIn()))
  const query = location.hash.split('?')[1]
  await protectedStore.saved()
  location.hash = `#/auth/lock${query ? `?${query}` : ''}`
}

/** The server has refused the session: 401 requires the password, 419 a new sign-in. */
whenSessionRefused(async (status, token = session.token.token) => {
  const isPresent = () => token === session.token.token && !isOnAccountScreen()
  if (!isPresent()) return
  // The session may have changed in another window.
  if (protectedStore.isBehind('erm_token')) await followOthers()
  if (!isPresent()) return
  close(locked(currentSignIn()))
  showAccountScreen(status === 401 ? 'lock' : 'login')
  if (status === 401)
    toast(
      'error',
      'Для продолжения работы необходимо повторно ввести пароль',
      'Необходимо авторизрваться',
      true,
    )
})

/**
 * Ends the session and reloads the window. `send` is false if the server has ended it. The server's address is kept
 * for the next sign-in.
 */
export async function logout(send = true): Promise<void> {
  const { token } = session.token
  await followOthers()
  if (!send && token !== session.token.token) return
  const { next, ends } = signedOut(currentSignIn(), !send)
  await resetBrowser(entriesOf(next))
  if (next.server) sessionStorage.setItem('KVServer', next.server)
  startAnew(ends, '')
}

/** The user's own sign-out. */
export const signOut = async () => (await mayLeave()) && logout()

export const isAdministrator = () => Number(session.user.adm ?? 0) > 0

export function rxAccess(path: string, sub: string): boolean {
  const granted = session.access[`rx__${path}`]
  return isAdministrator() || Object.values(granted ?? {}).includes(sub)
}

/** The user's level for a path: 0 is unlimited, false means no access. */
export function access(path: string): unknown {
  if (isAdministrator()) return 0
  return Object.hasOwn(session.access, path) ? session.access[path] : false
}

/** Whether the user's rights include an access key, as menu entries and marked elements have it. */
export const covers = (key: string | null | undefined) =>
  !key || key === 'all' || isAdministrator() || Object.hasOwn(session.access, key)
