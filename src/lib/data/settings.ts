import { GConf, outside } from '../config.ts'
import { signal } from '../signal.ts'

export interface Robot {
  name: string
  /** `tg` for Telegram, `vi` for Viber. */
  type: string
}

/** A switch as the server sends it: `1`, `'1'`, `true`, `0`, `'0'`, an empty text. */
export type Flag = boolean | number | string

export const isOn = (flag: Flag | null | undefined): boolean => Number(flag) > 0

/**
 * The settings tree that the server gives every session, as far as the core reads it. A module declares its own
 * branch, or its keys of `system` and `user`, in its `settings-tree.ts`.
 */
export interface Settings {
  system?: SystemSettings
  user?: UserSettings
  /** The deployment's colour theme. */
  personals?: Record<string, unknown>
  usersList?: Record<string, { fname?: string; name?: string; oname?: string }>
  badges?: Record<string, number>
  orgs?: Record<string, string>
  smtpList?: Record<string, string>
  robotsList?: Record<string, Robot>
  /** The suggestion service's token. */
  dadata?: string
}

export interface SystemSettings {
  title?: string
  demo?: boolean
  version?: string
  personal?: { title?: string; h1?: string; h2?: string; h3?: string }
  /** Access to the backup targets; dropped when the tree arrives. */
  sysbackup?: unknown
  sysftpbackup?: unknown
}

export interface UserSettings {
  phone?: { port?: string | number; server?: string; secret?: string; phone?: string }
  DarkTheme?: Flag
  'kv9.0'?: Record<string, unknown>
}

/** What else the session data holds: value lists, the server's number, the stamp of the user's rights. */
export interface SessionList {
  cat?: Record<string, { latname?: string; [field: string]: unknown }>
  list?: Record<string, Record<string, { pname?: string; [field: string]: unknown }>>
  RemoteID?: string
  access?: string
  orgs?: Record<string, string>
}

export interface SessionData {
  sets: Settings
  list: SessionList
}

export const data: SessionData = { sets: GConf.sets ?? {}, list: {} }

/** Settings were applied, from the cache or from the server. */
export const settingsTaken = signal<Settings>()

/** The server has sent the session data: settings and value lists are up to date. */
export const sessionDataLoaded = signal()

/** The entries of a list by id, in ascending order of the ids. */
export const byId = <T>(entries: Record<string, T> | undefined): [id: string, entry: T][] =>
  Object.entries(entries ?? {}).sort(([one], [other]) => Number(one) - Number(other))

export interface Choice {
  value: string
  label: string
}

const choices = (entries: Record<string, string> | undefined): Choice[] =>
  byId(entries).map(([value, label]) => ({ value, label }))

export const ownOrganisations = () => choices(data.sets.orgs)

export const mailServers = (): Choice[] => [
  { value: '-1', label: 'Запрещено' },
  ...choices(data.sets.smtpList),
]

/** The handle of the system's own Telegram robot. */
export const ownRobot = () => outside('telegramRobot') || '@Korvim_Robot'

/** The robots of one messenger; Telegram also has the system's own. */
export function robots(type: 'tg' | 'vi', none?: string): Choice[] {
  const registered = byId(data.sets.robotsList).filter(([, robot]) => robot.type === type)
  return [
    ...(none ? [{ value: '-1', label: none }] : []),
    ...(type === 'tg' ? [{ value: '0', label: ownRobot() }] : []),
    ...registered.map(([value, { name }]) => ({ value, label: name })),
  ]
}
