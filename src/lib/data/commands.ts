/*
 * Registers the core's handlers in the shared table of push commands, as a side effect of being
 * imported. They carry server messages into the session, the settings tree and the badges. A
 * change of rights is worked out by changedRights, stored, and then applied to the open page.
 */
import { GConf } from '../config.ts'
import { pageInit } from '../marked.ts'
import { pushAddress } from '../server/address.ts'
import { commands, type PushMessage } from '../server/push/push.ts'
import { extension, toExten } from '../server/push/sync-extension.ts'
import { connection, headerRecord } from '../server/request.ts'
import { GAccessClears } from '../session/marks.ts'
import { type Access, keep, logout, session } from '../session/session.ts'
import { signal } from '../signal.ts'
import { _sqlToDate } from '../text/dates.ts'
import { badgesChange } from './badges.ts'
import { data } from './settings.ts'

interface RightsChange {
  /** API path. */
  method?: string
  /**
   * 'block' leaves the rights as they are and signs the user out.
   */
  action?: 'add' | 'remove' | 'block'
  access?: unknown
  /** Sub-rights. */
  rx?: string[]
}

/**
 * Leaves the given record untouched and returns a new one, or the same one if nothing changes.
 */
function changedRights(access: Access, { method, action, access: level, rx }: RightsChange): Access {
  if (!method) return access
  const subRights = `rx__${method}`
  // Only fields that the message contains are written, so a missing level or list keeps its stored
  // value, while 0 or an empty list replaces it.
  if (action === 'add')
    return {
      ...access,
      ...(level !== undefined && { [method]: level }),
      ...(rx !== undefined && { [subRights]: rx }),
    }
  if (action !== 'remove') return access
  // With sub-rights given, the method itself stays and rx becomes its new list.
  if (rx?.length) return { ...access, [subRights]: rx }
  // Removing 'lab' also drops 'rx__lab' and 'lab/x'. The slash in the test keeps 'labels'.
  const isKept = (path: string) => path !== method && path !== subRights && !path.startsWith(`${method}/`)
  return Object.fromEntries(Object.entries(access).filter(([path]) => isKept(path)))
}

const leastLifetime = 5 * 24 * 60 * 60 * 1000

/** The sync extension calls the server itself, so it only gets a session that is valid for some days more. */
function sendSessionToExtension(): void {
  const { token, user } = session
  if (!extension.id || _sqlToDate(token.lifetime).getTime() <= Date.now() + leastLifetime) return
  // The window's id begins with the server's number: '12-034-507' gives '12', and a missing id
  // gives an empty string.
  const [remoteId = ''] = sessionStorage.getItem('KV_RemoteID')?.split('-') ?? []
  const url = pushAddress(connection.url, remoteId).replace(/^\w+:\/\//, '')
  toExten({ cmd: 'auth', params: { url, data: headerRecord(), user, web: location.href } })
}

/** Assumed for old servers, which don't report their version. */
const assumedVersion = '9.0.0800'

/** The server's version, each time the push channel opens. */
export const serverVersion = signal<string>()

/** The core's push commands. Those of modules are in their `routes.ts`. */
Object.assign(commands, {
  auth({ version }: { version?: string }) {
    // Listeners always get a version, if need be the assumed one, but only a reported version goes
    // on to the settings and lets the session be sent to the extension.
    serverVersion.tell(version || assumedVersion)
    if (!version) return
    data.sets.system = { ...data.sets.system, version }
    sendSessionToExtension()
  },

  badge: ({ data }: { data?: Record<string, number> }) => badgesChange(data),

  sys_user_access({ data }: { data?: RightsChange }) {
    if (!data) return
    // The new rights must be stored before the two calls below, which bring the page into line
    // with them.
    keep('access', changedRights(session.access, data))
    GAccessClears()
    pageInit()
    if (data.action === 'block') logout()
  },

  logout({ token }: { token?: string }) {
    // A message with a token ends only the session that holds it, so one meant for an earlier
    // sign-in has no effect. Without a token it ends the current session.
    if (token && token === session.token.token) logout(false)
  },

  debug: (message: PushMessage) => GConf.debug && console.log(message),
})
