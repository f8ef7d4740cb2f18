/*
 * Checks the session steps as plain functions on objects, without a server or the browser's
 * storage. The sessions at the top are built by the steps themselves: an administrator signs in,
 * then goes on as an employee with his own entries kept in `home`. The tests share them, which
 * works because a step returns a new session and leaves its input unchanged.
 */
import { expect, test } from '@playwright/test'
import {
  cameBack,
  changeFor,
  type Entries,
  entriesOf,
  locked,
  noUser,
  ownerOf,
  recordIn,
  restored,
  type SignIn,
  type Step,
  signedIn,
  signedOut,
  wentInAs,
} from './transitions.ts'

const a = 'https://a.ru/'
const b = 'https://b.ru/'
/**
 * `isOpen` looks only at the length: these 19 characters pass its minimum of 7, the "0" of a
 * locked session does not.
 */
const lifetime = '2099-12-31 23:59:59'

const given = (uid: number, token: string) => ({
  token: { uid, tokenid: 7, token, lifetime },
  user: { ...noUser(), id: uid, name: `${uid}`, adm: uid === 1 ? 1 : 0 },
  access: { news: uid },
  lastChange: 'stamp',
})

const nobody = restored({}, a)
const admin = signedIn(nobody, a, given(1, 'admin')).next
/**
 * `restored` ignores the extra entry, so the way back yields just the administrator's session.
 */
const memory = { ...entriesOf(admin), saveFilter_list: 'mine' }
const employee = wentInAs(admin, given(2, 'borrowed'), {
  erm_admin_id: '1',
  erm_admin_l: JSON.stringify(memory),
  erm_admin_s: '{}',
}).next
/**
 * Same uid and token as `admin`, but another owner, because `ownerOf` includes the server.
 */
const elsewhere = { ...admin, server: b }

/** The server, the user and the token of a session, and whether an administrator may return from it. */
const short = ({ server, token, user, home }: SignIn) =>
  `${token.uid}@${server} ${token.token || '-'} ${user.name || '-'}${home ? ' home' : ''}`

test('each step goes on as the right user, and ends every other token where it was given', () => {
  const own = given(2, 'own')
  // Without a user and access in the reply, `signedIn` keeps the earlier ones only for the same
  // uid and server. Over the locked employee 2 the name "2" stays; over the locked administrator 1
  // it is empty, shown as "-".
  const bare = { token: given(2, 'bare').token }
  const cases: [name: string, step: Step, next: string, ends: string[]][] = [
    ['a lock', locked(admin), `1@${a} - 1`, ['admin']],
    ['a lock while acting as an employee', locked(employee), `2@${a} - 2`, ['borrowed', 'admin']],
    ['a sign-out', signedOut(admin), `0@${a} - -`, ['admin']],
    ['one that the server has made', signedOut(employee, true), `0@${a} - -`, ['admin']],
    ['a sign-in over both', signedIn(employee, a, own), `2@${a} own 2`, ['borrowed', 'admin']],
    ['going in as an employee', wentInAs(admin, own, employee.home), `2@${a} own 2 home`, []],
    ['the way back', cameBack(employee), `1@${a} admin 1`, ['borrowed']],
    ['a way back that is gone', cameBack(locked(employee).next), `0@${a} - -`, []],
    ['the same user, told briefly', signedIn(locked(employee).next, a, bare), `2@${a} bare 2`, []],
    ['another user, told briefly', signedIn(locked(admin).next, a, bare), `2@${a} bare -`, []],
    ['the same id at another server', signedIn(locked(employee).next, b, bare), `2@${b} bare -`, []],
  ]
  for (const [name, { next, ends }, expected, ended] of cases) {
    expect(short(next), name).toBe(expected)
    expect(
      ends.map(({ server, token }) => `${server} ${token.token}`),
      name,
    ).toEqual(ended.map((token) => `${a} ${token}`))
  }
  // The administrator's flag, rights and stamp must not pass to user 2, who signs in over his
  // locked session.
  const { next } = signedIn(locked(admin).next, a, bare)
  expect([next.user.adm, next.access, next.stamp]).toEqual([undefined, {}, undefined])
})

test('what is stored comes back whole, with the server that gave the token', () => {
  for (const signIn of [admin, employee, locked(admin).next])
    expect(restored(entriesOf(signIn), b)).toEqual(signIn)
  // Leaves only the long-lived copies. The stamp has no copy, so it is lost here.
  const mirror = Object.fromEntries(
    Object.entries(entriesOf(admin)).filter(([name]) => name.startsWith('erp')),
  )
  expect(restored(recordIn(mirror), b)).toEqual({ ...admin, stamp: undefined })
  // Locking must also empty the token in the copy. It is decoded first, since the encoded text
  // would never show the word.
  expect(JSON.stringify(recordIn({ erptn: entriesOf(locked(admin).next).erptn! }))).not.toContain('admin')

  // Without a readable token nobody is signed in, and the configured server goes before the stored
  // one.
  const none: [entries: Entries, configured: string, server: string][] = [
    [{ KVServer: b }, '', b],
    [{ KVServer: b }, a, a],
    [{ ...memory, erm_token: '{' }, a, a],
    [{ erptn: '?' }, a, a],
  ]
  for (const [entries, configured, server] of none)
    expect(short(restored(recordIn(entries), configured))).toBe(`0@${server} - -`)
})

test('a window follows its own user through the steps of other windows, and nobody else', () => {
  const owner = ownerOf(admin)
  const again = { ...admin, token: { ...admin.token, token: 'next' } }
  const out = signedOut(admin).next
  // Rights alone change nothing, as only owner and token are compared. A locked session keeps its
  // uid, so another user's is `taken`, while a sign-out has no owner and is `closed`.
  const cases: [owner: string, before: SignIn, stored: SignIn, change: ReturnType<typeof changeFor>][] = [
    [owner, admin, { ...admin, access: {} }, 'none'],
    [owner, admin, again, 'renewed'],
    [owner, locked(admin).next, again, 'renewed'],
    [owner, out, again, 'renewed'],
    ['', nobody, admin, 'renewed'],
    [owner, admin, locked(admin).next, 'closed'],
    [owner, admin, out, 'closed'],
    [owner, admin, employee, 'taken'],
    [ownerOf(employee), employee, admin, 'taken'],
    [owner, locked(admin).next, elsewhere, 'taken'],
    [owner, admin, locked(employee).next, 'taken'],
  ]
  for (const [mine, before, stored, change] of cases)
    expect(changeFor(mine, before, stored), `${short(before)} → ${short(stored)}`).toBe(change)
})
