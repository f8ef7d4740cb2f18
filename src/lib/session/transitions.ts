import { assetAddress } from '../config.ts'
import { fromBase64, toBase64 } from '../text/base64.ts'
import { fromJson } from '../text/json.ts'

export interface Token {
  uid: number
  tokenid: number
  token: string
  /** When the session ends, as the server's date text; "0" for a locked session. */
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
  /** The folder of the user's picture. */
  avaHref: string
  email?: string
  phone?: string
  /** The serial number of the certificate that is bound to the account, and whether there is one. */
  certs?: string
  certid?: boolean
  crm_settings?: string | { session?: Record<string, string>; [name: string]: unknown }
  [field: string]: unknown
}

/** API path → access level; `rx__` + path → the sub-rights granted there. */
export type Access = Record<string, unknown>

/** The entries of a browser's storage by name. */
export type Entries = Record<string, string>

export interface SignInReply {
  token?: Token
  access?: Access
  user?: User
  /** Changes whenever the user's rights do. */
  lastChange?: string
}

export type Granted = SignInReply & { token: Token }

/** A session: a user of a server, and what only this server may know. */
export interface SignIn {
  /** The server's base address, ending in "/". */
  server: string
  /** Empty in a locked session, which keeps the ids. */
  token: Token
  user: User
  access: Access
  /** The stamp of the rights at the sign-in. */
  stamp?: string
  /** The administrator who acts as this user, and what the browser remembered for him, as it is stored. */
  home?: Record<'erm_admin_id' | 'erm_admin_l' | 'erm_admin_s', string>
}

/** The next session, and those whose tokens end. */
export interface Step {
  next: SignIn
  ends: SignIn[]
}

export const noUser = (): User => ({
  id: 0,
  fname: '',
  name: '',
  oname: '',
  funct: '',
  ava: 'ava.png',
  avaHref: assetAddress('images/'),
})

export const nobodyAt = (server: string): SignIn => ({
  server,
  token: { uid: 0, tokenid: 0, token: '', lifetime: '0' },
  user: noUser(),
  access: {},
})

/** Identifies the user of a session. Ids are only unique within their server. */
export const ownerOf = ({ server, token }: Pick<SignIn, 'server' | 'token'>) =>
  token.uid ? `${server} ${token.uid}`.toLowerCase() : ''

const shortestLifetime = 7

/** Only the server decides whether a session has run out. */
export const isOpen = ({ uid, lifetime }: Token) =>
  Number(uid) !== 0 && String(lifetime ?? '').length >= shortestLifetime

/** The session to which the administrator can return. */
const administrator = ({ server, home }: SignIn) =>
  restored(recordIn(fromJson<Entries>(home?.erm_admin_l) ?? {}), server)

const withToken = (...all: SignIn[]) => all.filter(({ token }) => token.token)

export function signedIn(before: SignIn, server: string, reply: Granted): Step {
  const { token, user, access, lastChange } = reply
  const known = ownerOf(before) === ownerOf({ server, token }) ? before : nobodyAt(server)
  return {
    next: {
      server,
      token,
      user: user ?? known.user,
      access: access ?? known.access,
      // Without a stamp the user and his rights are loaded with the session data.
      stamp: user && access && lastChange ? String(lastChange) : known.stamp,
    },
    ends: withToken(before, administrator(before)),
  }
}

/** Locked by the user or refused by the server: the password opens it again. */
export const locked = (before: SignIn): Step => ({
  next: { ...before, token: { ...before.token, token: '', lifetime: '0' }, home: undefined },
  ends: withToken(before, administrator(before)),
})

/** `isEnded`: the server has ended it itself. */
export const signedOut = (before: SignIn, isEnded = false): Step => ({
  next: nobodyAt(before.server),
  ends: withToken(...(isEnded ? [] : [before]), administrator(before)),
})

/** An administrator continues as an employee. His own session stays open for his return. */
export const wentInAs = (before: SignIn, reply: Granted, home?: SignIn['home']): Step => ({
  next: { ...signedIn(nobodyAt(before.server), before.server, reply).next, home },
  ends: [],
})

export const cameBack = (before: SignIn): Step => ({
  next: administrator(before),
  ends: withToken(before),
})

/**
 * What a change in another window means for this one: `none`, the session was `closed` or `renewed`, or another user
 * has `taken` the window.
 */
export function changeFor(owner: string, before: SignIn, stored: SignIn) {
  const newOwner = ownerOf(stored)
  if (owner && newOwner && newOwner !== owner) return 'taken'
  if (newOwner === ownerOf(before) && stored.token.token === before.token.token) return 'none'
  return isOpen(stored.token) ? 'renewed' : 'closed'
}

export const encoded = (text: string) => toBase64(new TextEncoder().encode(text))

function decoded(text = ''): string {
  try {
    return new TextDecoder().decode(fromBase64(text))
  } catch {
    return ''
  }
}

/** The parts of the session record, and the names of their long-lived copies. */
const copies = { erm_token: 'erptn', erm_user: 'erptun', erm_access: 'erptna', KVServer: 'erpsrv' }

/** A session as entries of the browser's storage. `erm_token` is written last, because other windows react to it. */
export function entriesOf({ server, token, user, access, stamp, home }: SignIn): Entries {
  if (!token.uid) return server ? { KVServer: server } : {}
  const record: Entries = {
    KVServer: server,
    erm_access: JSON.stringify(access),
    erm_user: JSON.stringify(user),
    erm_token: JSON.stringify(token),
  }
  const mirror = Object.entries(copies).map(([name, copy]) => [copy, encoded(record[name]!)])
  return { ...Object.fromEntries(mirror), ...(stamp && { erm_check: stamp }), ...home, ...record }
}

/** The entries with a session record. If it is missing, it is restored from its long-lived copy. */
export function recordIn(entries: Entries): Entries {
  if (entries.erm_token || !entries.erptn) return entries
  const mirrored = Object.entries(copies).flatMap(([name, copy]) => {
    const text = decoded(entries[copy])
    return text ? [[name, text]] : []
  })
  return { ...entries, ...Object.fromEntries(mirrored) }
}

/** The stored session. Its token belongs to the stored server, even if `config.js` names another one now. */
export function restored(entries: Entries, configured = ''): SignIn {
  const { KVServer = '', erm_token, erm_user, erm_access, erm_check } = entries
  const token = fromJson<Token>(erm_token)
  const user = erm_user ? fromJson<User>(erm_user) : noUser()
  if (!token?.uid || !user) return nobodyAt(configured || KVServer)
  const { erm_admin_id = '', erm_admin_l = '', erm_admin_s = '' } = entries
  return {
    server: KVServer || configured,
    token,
    user,
    access: fromJson<Access>(erm_access) ?? {},
    stamp: erm_check,
    home: erm_admin_id ? { erm_admin_id, erm_admin_l, erm_admin_s } : undefined,
  }
}
