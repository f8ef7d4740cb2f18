/*
 * Switches this browser from an administrator's session to another user's and back. On the way in,
 * the stored entries are packed as JSON into `home`, which is saved along with the session; on the
 * way back they are unpacked and restored by `remember`. The same function undoes an entry that
 * could not be stored.
 */
import { cookieNames, readCookie, writeCookie } from '../cookies.ts'
import { mayLeave } from '../dialog/leaving.ts'
import { tell } from '../dialog/question.ts'
import { fromJson } from '../text/json.ts'
import { currentSignIn, endTokens, resetBrowser, startAnew } from './current.ts'
import { granted, session } from './session.ts'
import { plainEntries, protectedStore } from './store.ts'
import { cameBack, type Entries, entriesOf, type SignInReply, wentInAs } from './transitions.ts'

/**
 * `KVServer` must match to its end, the others are prefixes: `erm_admin_id` matches, `KVServer2`
 * does not.
 */
const isProtected = (name: string) => /^(KVServer$|erm_|erp|kv-)/.test(name)

/** An administrator continues as another user. What the browser remembers for him is kept for `toHome`. */
export async function enterAs(reply: SignInReply): Promise<void> {
  const grant = granted(reply)
  // The new session is already granted at this point, so staying here has to end its tokens.
  if (!(await mayLeave())) return endTokens([wentInAs(currentSignIn(), grant).next])
  const persistent = { ...plainEntries(), ...protectedStore.entries() }
  const perWindow = { ...sessionStorage }
  const home = {
    erm_admin_id: String(session.user.id),
    erm_admin_l: JSON.stringify(persistent),
    erm_admin_s: JSON.stringify(perWindow),
  }
  const { next, ends } = wentInAs(currentSignIn(), grant, home)
  // Read before the first reset, because a failed entry writes them back.
  const cookies = cookieNames().map((name) => [name, readCookie(name) ?? ''] as const)
  // Other windows follow the new session at once, so the way back is stored first.
  const hasWayBack = await resetBrowser({ ...entriesOf(currentSignIn()), ...home })
  // The new session is stored only if the way back was; a failure of either leads to the restoring
  // below.
  if (hasWayBack && (await resetBrowser(entriesOf(next)))) return startAnew(ends, '')
  endTokens([next])
  await remember(persistent, perWindow)
  for (const [name, value] of cookies) writeCookie(name, value)
  tell('error', 'Вход не выполнен', 'Браузер не смог сохранить сеанс. Вы остались в своей учётной записи')
}

/** Returns to the administrator's own session. */
export async function toHome(): Promise<void> {
  if (!(await mayLeave())) return
  const before = currentSignIn()
  // A copy that is absent or gives nothing when parsed counts as empty.
  const stored = (name: 'erm_admin_l' | 'erm_admin_s') => fromJson<Entries>(before.home?.[name]) ?? {}
  await remember(stored('erm_admin_l'), stored('erm_admin_s'))
  startAnew(cameBack(before).ends)
}

function fill(store: Storage, entries: [name: string, value: string][]): void {
  for (const [name, value] of entries)
    try {
      store.setItem(name, value)
    } catch (failure) {
      console.warn(failure)
    }
}

/** Restores what the browser remembered for the administrator, and nothing else. */
async function remember(persistent: Entries, perWindow: Entries): Promise<void> {
  const entries = Object.entries(persistent)
  const saved = resetBrowser(Object.fromEntries(entries.filter(([name]) => isProtected(name))))
  fill(
    localStorage,
    entries.filter(([name]) => !isProtected(name)),
  )
  fill(sessionStorage, Object.entries(perWindow))
  await saved
}
