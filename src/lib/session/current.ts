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

/** The sign-in that this window belongs to. Only `use` replaces it. */
let current = nobodyAt('')

export const currentSignIn = () => current

/** Whose pages and data the window holds: from his sign-in until the page is loaded anew. */
let owner = ''

export const isSomebodyElse = (signIn: Pick<SignIn, 'server' | 'token'>, last = owner) =>
  last !== '' && ownerOf(signIn) !== last

/** Who is signed in, for everybody to read. */
export const session = { token: current.token, user: current.user, access: current.access }

/** A sign-in has ended in this window, for whatever reason. */
export const sessionClosed = signal()

/** The session goes on in this window after a sign-in in another one. */
export const sessionRenewed = signal()

const usualPicture = 'ava.png'

const withPicture = (user: User, server: string): User =>
  user.ava && user.ava !== usualPicture
    ? { ...user, avaHref: `${server}images/users/` }
    : { ...user, ava: usualPicture, avaHref: assetAddress('images/') }

/** Server and token change together, so that no request takes a token to another server. */
function use(next: SignIn): void {
  const { server, token, user, access } = next
  current = next
  owner ||= ownerOf(next)
  useServer(server)
  Object.assign(session, { token, user: withPicture(user, server), access })
  useHeaders()
}

const headersOf = ({ uid, token, tokenid }: Token) => ({ uid: String(uid), token, TokenID: String(tokenid) })

/** The headers of a request in another session than the window's. */
const headersFor = ({ token }: Pick<SignIn, 'token'>) => ({ ...header, ...headersOf(token) })

export function useHeaders(): void {
  const { uid, token, tokenid } = session.token
  if (!uid || !token || !tokenid) for (const name of ['uid', 'token', 'TokenID']) delete header[name]
  else {
    Object.assign(header, headersOf(session.token))
    sendWaiting()
  }
}

/** The sign-in that all windows share. A window whose administrator acts as an employee elsewhere has none. */
export const storedSignIn = () => restored(protectedStore.entries(), current.server)

/** Goes on with a sign-in, here and in the browser's memory, where only what it changes is written. */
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

/** Takes up the stored session. */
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

/** Tells the servers, each with the token that it gave. */
export function endTokens(ended: SignIn[]): void {
  for (const signIn of ended) {
    const headers = headersFor(signIn)
    quietly(post(`${signIn.server}api/system/logout`, {}, { headers, keepalive: true }))
  }
}

/** Ends the session in this window, which stays with its user. */
export function close({ next, ends }: Step): void {
  sessionClosed.tell()
  endTokens(ends)
  put(next)
}

/** The browser forgets everything but these protected entries. False when it couldn't store them. */
export function resetBrowser(entries: Entries): Promise<boolean> {
  protectedStore.replace(entries)
  for (const name of Object.keys(plainEntries())) localStorage.removeItem(name)
  sessionStorage.clear()
  cookieNames().forEach(deleteCookie)
  return protectedStore.saved()
}

let isStartingAnew = false

const never = new Promise<never>(() => {})

/** Another user follows, or nobody: the window lets go of everything but its address, and asks nobody about it. */
export function startAnew(ends: SignIn[] = [], address = returnPath(location.hash)): Promise<never> {
  isStartingAnew = true
  giveUpWindow()
  sessionClosed.tell()
  endTokens(ends)
  use(nobodyAt(current.server))
  // The account screens show nothing of a user, and tell that the next one is coming in.
  document.body.hidden = !isOnAccountScreen()
  history.replaceState(null, '', `#${address}`)
  location.reload()
  return never
}

export const isOnAccountScreen = () => location.hash.startsWith('#/auth/')

/** Such a page is open to everybody: it sends the stored session, and needs none. */
export const isOnPublicPage = () => location.hash.startsWith('#/gi/')

export const showAccountScreen = (screen: 'lock' | 'login') =>
  location.replace(`#/auth/${screen}?from=#${returnPath(location.hash)}`)

/**
 * A sign-in, a lock or a sign-out in another window holds here too. Nothing that waits for this goes on once the window
 * has passed to somebody else.
 */
export async function followOthers(): Promise<void> {
  await protectedStore.refresh()
  if (isStartingAnew) return never
  const stored = storedSignIn()
  const change = changeFor(owner, current, stored)
  if (change === 'none') return
  // A public page then shows what it has for strangers.
  if (change === 'taken' || (change === 'closed' && isOnPublicPage())) return startAnew()
  if (current.token.token) sessionClosed.tell()
  use(stored)
  if (change === 'closed') return showAccountScreen(stored.token.uid ? 'lock' : 'login')
  await claimWindow()
  sessionRenewed.tell()
  if (isOnAccountScreen()) location.replace(`#${returnPath(location.hash)}`)
}

changedElsewhere.on((name) => name === 'erm_token' && followOthers())

// A page that the browser had put away whole, and brings back, has heard of nothing meanwhile.
globalThis.window?.addEventListener('pageshow', ({ persisted }) => persisted && followOthers())
