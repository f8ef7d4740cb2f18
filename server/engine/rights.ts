import { type Call, type PushMessage, Refusal } from './definition/definitions.ts'
import type { Firm } from './firm.ts'

export type Rights = {
  /** API path → level; 0 is unlimited. A path without access is missing. */
  access: Record<string, number>
  /** API path → the sub-rights granted there. */
  rx: Record<string, string[]>
}

/** Who holds rights: an employee (`u`) or a department (`d`). */
export type Holder = { to: 'u' | 'd'; id: number }

/** One change of rights. The level -1 removes the sub-right, or without one the whole path. */
export type Grant = { method: string; access: number; rx?: string }

const noteOf = ({ to, id }: Holder) => `rights of ${to} ${id}`

/** Until they are changed, an employee has the sample engineer's rights and a department has none. */
export function storedRights(firm: Firm, holder: Holder): Rights {
  const stored = firm.note(noteOf(holder)) as Rights | undefined
  return stored ?? (holder.to === 'u' ? engineerRights(firm) : { access: {}, rx: {} })
}

function engineerRights({ routes, modules }: Firm): Rights {
  const rx = Object.fromEntries(modules.flatMap(({ engineerMay = {} }) => Object.entries(engineerMay)))
  const paths = [...routes].filter(([, route]) => route.isEngineers).map(([path]) => path)
  return { access: Object.fromEntries([...paths, ...Object.keys(rx)].map((path) => [path, 0])), rx }
}

export function grant(firm: Firm, holder: Holder, { method, access: level, rx: subRight }: Grant): Rights {
  const { access, rx } = structuredClone(storedRights(firm, holder))
  if (subRight) {
    const others = rx[method]?.filter((one) => one !== subRight) ?? []
    rx[method] = level < 0 ? others : [...others, subRight]
  } else if (level < 0) {
    delete access[method]
    delete rx[method]
  } else access[method] = level
  firm.writeNote(noteOf(holder), { access, rx })
  firm.recordChanged()
  return { access, rx }
}

const userOf = (firm: Firm, uid: number) => firm.table('system/users').find(uid)

export const isAdministrator = (firm: Firm, uid: number) => Number(userOf(firm, uid)?.adm) > 0

/** A user's own rights joined with those of the department; an administrator has every path. */
export function rightsOf(firm: Firm, uid: number): Rights {
  const own = storedRights(firm, { to: 'u', id: uid })
  if (isAdministrator(firm, uid)) {
    const paths = [...firm.routes].filter(([, { needs }]) => needs === 'right').map(([path]) => [path, 0])
    return { access: { ...own.access, ...Object.fromEntries(paths) }, rx: own.rx }
  }
  const shared = storedRights(firm, { to: 'd', id: Number(userOf(firm, uid)?.department) })
  const rx = { ...shared.rx }
  for (const [path, subRights] of Object.entries(own.rx))
    rx[path] = [...new Set([...subRights, ...(rx[path] ?? [])])]
  return { access: { ...shared.access, ...own.access }, rx }
}

export const mayHear = (firm: Firm, uid: number, { cmd }: PushMessage) =>
  firm.modules
    .flatMap(({ pushesFor = {} }) => Object.entries(pushesFor))
    .every(([path, commands]) => !commands.includes(cmd) || Object.hasOwn(rightsOf(firm, uid).access, path))

export const noRight = (mess: string) => new Refusal(403, { title: 'Недостаточно прав', mess })

/** Refuses a caller who lacks the right to the call's path, or this sub-right there. */
export function demandRight({ firm, uid, path }: Pick<Call, 'firm' | 'uid' | 'path'>, subRight?: string) {
  if (isAdministrator(firm, uid)) return
  const { access, rx } = rightsOf(firm, uid)
  if (!Object.hasOwn(access, path) || (subRight && !rx[path]?.includes(subRight)))
    throw noRight(`Нет доступа: ${path}${subRight ? ` (${subRight})` : ''}`)
}
