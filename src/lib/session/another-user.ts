import { cookieNames, readCookie, writeCookie } from '../cookies.ts'
import { tell } from '../dialog/question.ts'
import { mayLeave } from '../dialog/unsaved.ts'
import { forgetEverything, keep, reload, type SignInReply, session, tellServer } from './session.ts'
import { protectedStore } from './store.ts'

type Kept = Record<string, string>

const isProtected = (name: string) => /^(KVServer$|erm_|erp|kv-)/.test(name)

const plainEntries = (): Kept =>
  Object.fromEntries(Object.entries({ ...localStorage }).filter(([name]) => !name.startsWith('protected:')))

/** An administrator goes on as another user; what the browser remembers of him waits for `toHome`. */
export async function enterAs({ token, user, access = {} }: SignInReply): Promise<void> {
  if (!token?.token || !user) return void tell('error', 'Ошибка', 'Сервер не открыл сеанс')
  if (!(await mayLeave())) return
  const persistent = { ...plainEntries(), ...protectedStore.entries() }
  const perWindow = { ...sessionStorage }
  const own = { ...session }
  const cookies = cookieNames().map((name) => [name, readCookie(name) ?? ''] as const)
  forgetEverything()
  protectedStore.set('KVServer', persistent.KVServer ?? '')
  protectedStore.set('erm_admin_id', String(own.user.id))
  protectedStore.write('erm_admin_l', persistent)
  protectedStore.write('erm_admin_s', perWindow)
  keep('access', access)
  keep('user', user)
  keep('token', token)
  if (await protectedStore.saved()) {
    history.replaceState(null, '', '#')
    return reload()
  }
  restore(persistent, perWindow)
  for (const [name, value] of cookies) writeCookie(name, value)
  Object.assign(session, own)
  tell('error', 'Вход не выполнен', 'Браузер не смог сохранить сеанс. Вы остались в своей учётной записи')
}

/** Back from a session as another user to the administrator's own. */
export async function toHome(): Promise<void> {
  if (!(await mayLeave())) return
  tellServer()
  restore(protectedStore.read<Kept>('erm_admin_l') ?? {}, protectedStore.read<Kept>('erm_admin_s') ?? {})
  await reload()
}

function restore(persistent: Kept, perWindow: Kept): void {
  forgetEverything()
  for (const [name, value] of Object.entries(persistent))
    if (isProtected(name)) protectedStore.set(name, value)
    else localStorage.setItem(name, value)
  for (const [name, value] of Object.entries(perWindow)) sessionStorage.setItem(name, value)
}
