import { assetAddress } from '../config.ts'
import { fromBase64, toBase64 } from '../text/base64.ts'
import { fromJson } from '../text/json.ts'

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

/** What a store of the browser holds, by name. */
export type Entries = Record<string, string>

export interface SignInReply {
  token?: Token
  access?: Access
  user?: User
  /** The stamp of the rights. */
  lastChange?: string
}

export type Granted = SignInReply & { token: Token }

/** One sign-in: a user of a server, and what only this server may be told. */
export interface SignIn {
  /** The server's base address, ending in "/". */
  server: string
  /** A locked one keeps its ids and has no text. */
  token: Token
  user: User
  access: Access
  /** The stamp of the rights that came with the sign-in. */
  stamp?: string
  /** The administrator who acts as this user, with what his browser remembered, as stored. */
  home?: Record<'erm_admin_id' | 'erm_admin_l' | 'erm_admin_s', string>
}

/** A sign-in that takes the place of another one, and those whose tokens end with that. */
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

/** Whose sign-in it is; ids count only together with their server. */
export const ownerOf = ({ server, token }: Pick<SignIn, 'server' | 'token'>) =>
  token.uid ? `${server} ${token.uid}`.toLowerCase() : ''

const shortestLifetime = 7

/** The server alone decides whether a session has run out. */
export const isOpen = ({ uid, lifetime }: Token) =>
  Number(uid) !== 0 && String(lifetime ?? '').length >= shortestLifetime

/** The session of the administrator who may still come back. */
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
      // Without it the session data bring the user and his rights.
      stamp: user && access && lastChange ? String(lastChange) : known.stamp,
    },
    ends: withToken(before, administrator(before)),
  }
}

/** Locked by the user, or refused by the server: he may go on with his password. */
export const locked = (before: SignIn): Step => ({
  next: { ...before, token: { ...before.token, token: '', lifetime: '0' }, home: undefined },
  ends: withToken(before, administrator(before)),
})

/** `isEnded`: by the server itself. */
export const signedOut = (before: SignIn, isEnded = false): Step => ({
  next: nobodyAt(before.server),
  ends: withToken(...(isEnded ? [] : [before]), administrator(before)),
})

/** An administrator goes on as an employee; his own session stays open for the way back. */
export const wentInAs = (before: SignIn, reply: Granted, home?: SignIn['home']): Step => ({
  next: { ...signedIn(nobodyAt(before.server), before.server, reply).next, home },
  ends: [],
})

export const cameBack = (before: SignIn): Step => ({
  next: administrator(before),
  ends: withToken(before),
})

/**
 * What another window's step means for this one: nothing, the end of its session, the same user's next sign-in, or
 * somebody else in the place of the window's owner.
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

/** Each part of the session record, and its long-lived copy. */
const copies = { erm_token: 'erptn', erm_user: 'erptun', erm_access: 'erptna', KVServer: 'erpsrv' }

/** What the browser remembers of a sign-in. Other windows follow `erm_token`, so it stands last. */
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

/** The entries with their session record; where they have none, its long-lived copy stands in. */
export function recordIn(entries: Entries): Entries {
  if (entries.erm_token || !entries.erptn) return entries
  const mirrored = Object.entries(copies).flatMap(([name, copy]) => {
    const text = decoded(entries[copy])
    return text ? [[name, text]] : []
  })
  return { ...entries, ...Object.fromEntries(mirrored) }
}

/** The stored sign-in. Its token belongs to the stored server, whatever the configuration says now. */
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
