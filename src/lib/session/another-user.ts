import { mayLeave } from '../dialog/unsaved.ts'
import { forgetEverything, keep, reload, type SignInReply, session, tellServer } from './session.ts'
import { protectedStore } from './store.ts'

type Kept = Record<string, string>

const isProtected = (name: string) => /^(KVServer$|erm_|erp|kv-)/.test(name)

const plainEntries = (): Kept =>
  Object.fromEntries(Object.entries({ ...localStorage }).filter(([name]) => !name.startsWith('protected:')))

/** An administrator goes on as another user; what the browser remembers of him waits for `toHome`. */
export async function enterAs({ token, user, access = {} }: SignInReply): Promise<void> {
  if (!token || !user || !(await mayLeave())) return
  const persistent = { ...plainEntries(), ...protectedStore.entries() }
  const perWindow = { ...sessionStorage }
  const { id } = session.user
  forgetEverything()
  protectedStore.set('KVServer', persistent.KVServer ?? '')
  protectedStore.set('erm_admin_id', String(id))
  protectedStore.write('erm_admin_l', persistent)
  protectedStore.write('erm_admin_s', perWindow)
  keep('access', access)
  keep('user', user)
  keep('token', token)
  location.hash = '#'
  await reload()
}

/** Back from a session as another user to the administrator's own. */
export async function toHome(): Promise<void> {
  if (!(await mayLeave())) return
  const persistent = protectedStore.read<Kept>('erm_admin_l') ?? {}
  const perWindow = protectedStore.read<Kept>('erm_admin_s') ?? {}
  tellServer()
  forgetEverything()
  for (const [name, value] of Object.entries(persistent))
    if (isProtected(name)) protectedStore.set(name, value)
    else localStorage.setItem(name, value)
  for (const [name, value] of Object.entries(perWindow)) sessionStorage.setItem(name, value)
  await reload()
}
