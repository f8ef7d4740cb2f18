import { assetAddress, GConf } from '../config.ts'
import { cookieNames, deleteCookie } from '../cookies.ts'
import { header, post, quietly, sendWaiting, useServer } from '../server/request.ts'
import { signal } from '../signal.ts'
import { giveUpWindow } from '../unsaved.ts'
import { returnPath } from './return.ts'
import { changedElsewhere, claimWindow, plainEntries, protectedStore } from './store.ts'
import {
  changeFor,
  type Entries,
  entriesOf,
  isOpen,
  nobodyAt,
  ownerOf,
  recordIn,
  restored,
  type SignIn,
  type Step,
  type Token,
  type User,
} from './transitions.ts'

/** The session of this window. Only `use` replaces it. */
let current = nobodyAt('')

export const currentSignIn = () => current

/** The user whose pages and data this window holds, from his sign-in until the window is reloaded. */
let owner = ''

export const isSomebodyElse = (signIn: Pick<SignIn, 'server' | 'token'>, last = owner) =>
  last !== '' && ownerOf(signIn) !== last

/** The signed-in user, for everybody to read. */
export const session = { token: current.token, user: current.user, access: current.access }

/** The session of this window has ended, for whatever reason. */
export const sessionClosed = signal()

/** The session continues after a sign-in in another window. */
export const sessionRenewed = signal()

const usualPicture = 'ava.png'

const withPicture = (user: User, server: string): User =>
  user.ava && user.ava !== usualPicture
    ? { ...user, avaHref: `${server}images/users/` }
    : { ...user, ava: usualPicture, avaHref: assetAddress('images/') }

/** Server and token change together, so that no token is sent to another server. */
function use(next: SignIn): void {
  const { server, token, user, access } = next
  current = next
  owner ||= ownerOf(next)
  useServer(server)
  Object.assign(session, { token, user: withPicture(user, server), access })
  useHeaders()
}

const headersOf = ({ uid, token, tokenid }: Token) => ({ uid: String(uid), token, TokenID: String(tokenid) })

/** The headers for a request in another session than the window's. */
const headersFor = ({ token }: Pick<SignIn, 'token'>) => ({ ...header, ...headersOf(token) })

export function useHeaders(): void {
  const { uid, token, tokenid } = session.token
  if (!uid || !token || !tokenid) for (const name of ['uid', 'token', 'TokenID']) delete header[name]
  else {
    Object.assign(header, headersOf(session.token))
    sendWaiting()
  }
}

/**
 * The stored session, which all windows share. There is none while an administrator acts as an employee in another
 * window.
 */
export const storedSignIn = () => restored(protectedStore.entries(), current.server)

/** Replaces the session in this window and in the browser's storage, where only what has changed is written. */
export function put(next: SignIn): void {
  const before = entriesOf(current)
  const after = entriesOf(next)
  for (const name of Object.keys(before)) if (!Object.hasOwn(after, name)) protectedStore.remove(name)
  for (const [name, value] of Object.entries(after))
    if (before[name] !== value) protectedStore.set(name, value)
  use(next)
}

export const keep = <Part extends 'user' | 'access'>(part: Part, value: SignIn[Part]) =>
  put({ ...current, [part]: value })

/** Restores the stored session. */
export async function restoreSession(): Promise<void> {
  const entries = protectedStore.entries()
  const record = recordIn(entries)
  const stored = restored(record, GConf.server)
  if (record === entries) use(stored)
  else put(stored)
  if (owner) await claimWindow()
}

/** Whether the page may be used. */
export function isSignedIn(): boolean {
  const stored = protectedStore.read<Token>('erm_token')
  return session.token.uid !== 0 && stored?.uid === session.token.uid && isOpen(stored)
}

/** Signs out on the server, with each session's own token. */
export function endTokens(ended: SignIn[]): void {
  for (const signIn of ended) {
    const headers = headersFor(signIn)
    quietly(post(`${signIn.server}api/system/logout`, {}, { headers, keepalive: true }))
  }
}

/** Ends the session in this window, which still belongs to its user. */
export function close({ next, ends }: Step): void {
  sessionClosed.tell()
  endTokens(ends)
  put(next)
}

/** Removes all that the browser remembers except these protected entries. False when they could not be stored. */
export function resetBrowser(entries: Entries): Promise<boolean> {
  protectedStore.replace(entries)
  for (const name of Object.keys(plainEntries())) localStorage.removeItem(name)
  sessionStorage.clear()
  cookieNames().forEach(deleteCookie)
  return protectedStore.saved()
}

let isStartingAnew = false

const never = new Promise<never>(() => {})

/** Another user or none follows: reloads the window, of which only the address stays. Nothing is asked. */
export function startAnew(ends: SignIn[] = [], address = returnPath(location.hash)): Promise<never> {
  isStartingAnew = true
  giveUpWindow()
  sessionClosed.tell()
  endTokens(ends)
  use(nobodyAt(current.server))
  // Hides the page until the reload. Account screens stay, because they show no user's data.
  document.body.hidden = !isOnAccountScreen()
  history.replaceState(null, '', `#${address}`)
  location.reload()
  return never
}

export const isOnAccountScreen = () => location.hash.startsWith('#/auth/')

/** Public pages are open to everybody. They send the stored session, but need none. */
export const isOnPublicPage = () => location.hash.startsWith('#/gi/')

export const showAccountScreen = (screen: 'lock' | 'login') =>
  location.replace(`#/auth/${screen}?from=#${returnPath(location.hash)}`)

/**
 * Adopts a sign-in, a lock or a sign-out of another window. If somebody else has signed in the window is reloaded,
 * and the promise never settles.
 */
export async function followOthers(): Promise<void> {
  await protectedStore.refresh()
  if (isStartingAnew) return never
  const stored = storedSignIn()
  const change = changeFor(owner, current, stored)
  if (change === 'none') return
  // The public page is loaded again without the session.
  if (change === 'taken' || (change === 'closed' && isOnPublicPage())) return startAnew()
  if (current.token.token) sessionClosed.tell()
  use(stored)
  if (change === 'closed') return showAccountScreen(stored.token.uid ? 'lock' : 'login')
  await claimWindow()
  sessionRenewed.tell()
  if (isOnAccountScreen()) location.replace(`#${returnPath(location.hash)}`)
}

changedElsewhere.on((name) => name === 'erm_token' && followOthers())

// A page that the browser brings back from its cache has missed all events.
globalThis.window?.addEventListener('pageshow', ({ persisted }) => persisted && followOthers())
