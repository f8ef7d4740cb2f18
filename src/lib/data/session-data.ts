import { GConf } from '../config.ts'
import { pageInit } from '../marked.ts'
import { ajaxError } from '../server/failure.ts'
import { openPushChannel } from '../server/push/push.ts'
import { header, isSessionEnd, post, RequestFailure } from '../server/request.ts'
import { GAccessClears } from '../session/marks.ts'
import { type Access, keep, session, sessionClosed, type User, useHeaders } from '../session/session.ts'
import { protectedStore } from '../session/store.ts'
import { signal } from '../signal.ts'
import { fromJson } from '../text/json.ts'
import { rand } from '../text/random.ts'
import { Visit } from '../visit.ts'
import { badgesChange } from './badges.ts'
import { informs } from './informer.ts'
import { data, type SessionList, type Settings, sessionDataLoaded, settingsTaken } from './settings.ts'

const firstPoll = 500

/** One visit for each sign-in, for everything that runs during a session. */
let signedIn = new Visit()
sessionClosed.on(() => signedIn.end())

/** A session has started, or a stored one was restored. */
export const sessionStarted = signal<Visit>()

/** For work that outlives its page: ends with the session. */
export const sessionVisit = () => signedIn

export function takeSettings(settings: Settings): void {
  data.sets = settings
  badgesChange(settings.badges)
  settingsTaken.tell(settings)
}

/**
 * Drops the backups' token and password, which a server may send to everybody. Only their settings page needs them,
 * and it loads them itself.
 */
function withoutBackupAccess(settings: Settings): Settings {
  const { sysbackup, sysftpbackup, ...system } = settings.system ?? {}
  return { ...settings, system }
}

/** The cached copy leaves out the phone's password, and values that soon go out of date. */
function forCache({ usersList, badges, ...settings }: Settings): Settings {
  const { version, ...system } = settings.system ?? {}
  const user = settings.user && { ...settings.user, phone: { ...settings.user.phone, secret: undefined } }
  return { ...settings, system, user }
}

function takeCached(): void {
  const settings = protectedStore.read<Settings>('kv-sets')
  const list = protectedStore.read<SessionList>('kv-list')
  if (list) data.list = list
  if (settings) takeSettings(settings)
}

const threeDigits = () => String(rand(0, 999)).padStart(3, '0')

/** The window's own id, which begins with the server's number and lasts as long as the window. */
function nameWindow(remoteId: string): void {
  if (!sessionStorage.getItem('KV_RemoteID'))
    sessionStorage.setItem('KV_RemoteID', `${remoteId}-${threeDigits()}-${threeDigits()}`)
}

/** The user's own record was loaded again. */
export const userRenewed = signal()

async function refreshRights(visit: Visit): Promise<void> {
  const rights = await post<{ access?: Access; user?: User }>(
    'system/crmlist',
    { getAccess: 'get' },
    { visit },
  )
  if (rights.access) keep('access', rights.access)
  if (rights.user) keep('user', rights.user)
  GAccessClears()
  userRenewed.tell()
}

/** Loads the settings tree and the value lists, and notifies their listeners. */
export async function updateList(): Promise<void> {
  if (!header.token) return
  const visit = signedIn
  const { sets, ...list } = await post<SessionList & { sets?: Settings }>(
    'system/crmlist',
    { v: GConf.ver },
    { visit },
  )
  data.list = list
  if (list.RemoteID) {
    nameWindow(String(list.RemoteID))
    openPushChannel(visit)
  }
  const settings = { ...withoutBackupAccess(sets ?? data.sets), ...(list.orgs && { orgs: list.orgs }) }
  takeSettings(settings)
  sessionDataLoaded.tell()
  pageInit()
  protectedStore.write('kv-sets', forCache(settings))
  protectedStore.write('kv-list', list)
  if (list.access && String(list.access) !== protectedStore.get('erm_check')) refreshRights(visit)
}

/** Per-window choices of the user, such as the grids' theme. */
function takePersonalSettings(): void {
  const { user } = session
  if (typeof user.crm_settings === 'string') user.crm_settings = fromJson(user.crm_settings) ?? {}
  if (typeof user.crm_settings !== 'object') return
  for (const [key, value] of Object.entries(user.crm_settings?.session ?? {}))
    sessionStorage.setItem(`icrm_${key}`, String(value))
}

/** Starts the services of a session, after a sign-in or when a stored one is restored. */
export async function startSession(): Promise<void> {
  signedIn.end()
  signedIn = new Visit()
  useHeaders()
  takePersonalSettings()
  takeCached()
  sessionStarted.tell(signedIn)
  const visit = signedIn
  await firstLoad(visit)
  visit.after(firstPoll, () => informs(visit))
}

const retryDelay = 15_000

/** Without the session data there are neither pushes nor counters, so the first load is repeated until it succeeds. */
async function firstLoad(visit: Visit): Promise<void> {
  for (let isReported = false; ; isReported = true) {
    try {
      return await updateList()
    } catch (failure) {
      if (!(failure instanceof RequestFailure) || isSessionEnd(failure)) throw failure
      if (!isReported) ajaxError(failure)
    }
    await new Promise<void>((resolve) => {
      visit.after(retryDelay, resolve)
      visit.on(window, 'online', () => resolve())
    })
  }
}
