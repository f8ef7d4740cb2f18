import { GConf } from '../config.ts'
import { pageInit, whenDrawn } from '../marked.ts'
import { pushAddress } from '../server/address.ts'
import { commands, type PushMessage } from '../server/push/push.ts'
import { extension, toExten } from '../server/push/sync-extension.ts'
import { connection, header } from '../server/request.ts'
import { GAccessClears } from '../session/marks.ts'
import { type Access, keep, logout, session } from '../session/session.ts'
import { signal } from '../signal.ts'
import { _sqlToDate } from '../text/dates.ts'
import { badgeChange, badgesChange } from './badges.ts'
import { changeIndicator, lastIndicators } from './informer.ts'
import { data } from './settings.ts'

interface CountMessage {
  /** How many. */
  c?: number | string
}

interface RightsChange {
  /** API path. */
  method?: string
  action?: 'add' | 'remove' | 'block'
  access?: unknown
  /** Sub-rights. */
  rx?: string[]
}

/** The button that leads to the protocols which wait for a signature. */
function showToSign(count: number): void {
  const button = document.getElementById('ForEtpBtn')
  if (!button) return
  button.hidden = count <= 0
  const text = button.querySelector('span')
  if (text) text.textContent = `${count} шт.`
}

whenDrawn('#ForEtpBtn', () => showToSign(Number(lastIndicators()?.for_sign ?? 0)))

export function changedRights(access: Access, { method, action, access: level, rx }: RightsChange): Access {
  if (!method) return access
  const subRights = `rx__${method}`
  if (action === 'add')
    return {
      ...access,
      ...(level !== undefined && { [method]: level }),
      ...(rx !== undefined && { [subRights]: rx }),
    }
  if (action !== 'remove') return access
  if (rx?.length) return { ...access, [subRights]: rx }
  const isKept = (path: string) => path !== method && path !== subRights && !path.startsWith(`${method}/`)
  return Object.fromEntries(Object.entries(access).filter(([path]) => isKept(path)))
}

const lastsLong = 5 * 24 * 60 * 60 * 1000

/** The sync extension works with the server on its own; it gets a session that lasts some days more. */
function introduceSession(): void {
  const { token, user } = session
  if (!extension.id || _sqlToDate(token.lifetime).getTime() <= Date.now() + lastsLong) return
  const [remoteId = ''] = sessionStorage.getItem('KV_RemoteID')?.split('-') ?? []
  const url = pushAddress(connection.url, remoteId).replace(/^\w+:\/\//, '')
  toExten({ cmd: 'auth', params: { url, data: header, user, web: location.href } })
}

/** Servers before this version do not tell theirs. */
const silentVersion = '9.0.0800'

/** The server has told its version, or kept silent about it. */
export const serverVersion = signal<string>()

/** What the server may say to any page. */
Object.assign(commands, {
  auth({ version }: { version?: string }) {
    serverVersion.tell(version || silentVersion)
    if (!version) return
    data.sets.system = { ...data.sets.system, version }
    introduceSession()
  },

  ProtForSign({ c }: CountMessage) {
    const count = Number(c) || 0
    badgeChange('req_protocols', count)
    changeIndicator('for_sign', c)
    showToSign(count)
  },

  NullPlan({ c }: CountMessage) {
    badgeChange('req_task', Number(c) || 0)
    changeIndicator('nullplan', c)
  },

  myTasks({ count }: { count?: number }) {
    if (count !== undefined) badgeChange('my_tasks', count)
  },

  badge: ({ data }: { data?: Record<string, number> }) => badgesChange(data),

  sys_user_access({ data }: { data?: RightsChange }) {
    if (!data) return
    keep('access', changedRights(session.access, data))
    GAccessClears()
    pageInit()
    if (data.action === 'block') logout()
  },

  logout({ token }: { token?: string }) {
    if (token && token === session.token.token) logout(false)
  },

  backup({ mod, status }: { mod?: string; status?: string }) {
    const place = mod && document.querySelector(`#list-BackupConf .${CSS.escape(mod)} [id^="lastSync"]`)
    if (place) place.textContent = status ?? ''
  },

  newCall() {},

  debug: (message: PushMessage) => GConf.debug && console.log(message),
})
