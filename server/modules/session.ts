/*
 * Signs users in and out and assembles what the client loads afterwards. Both the sign-in and the
 * later crmlist call build the rights with accessOf and hash them with stamp, so the client can
 * compare the two values. Session data and indicators are collected by asking each module of the
 * firm in turn and merging the answers.
 */
import { createHash } from 'node:crypto'
import {
  type Call,
  defineModule,
  type Firm,
  isTicked,
  merged,
  numberOf,
  Refusal,
  type Row,
  rightsOf,
  type SettingsPane,
  settingsOf,
  takes,
  textOf,
} from '#server/authoring.ts'
import { closeSession, openSession } from '#server/engine/sessions.ts'
import { signerOf } from '#server/outside/signature.ts'
import { version } from '../../version.ts'
import { noteSession } from './staff/sessions.ts'
import { dismissed, users } from './staff/users.ts'

/** Signing in and out, and what every window learns after that. */
export default defineModule({
  openHandlers: {
    'auth/gettoken': takes(['login', 'pwd', 'long', 'etp'], (call) => {
      const { fields, firm } = call
      const password = Buffer.from(textOf(fields.pwd), 'base64').toString('utf8')
      // In a signed sign-in pwd carries the signature, from which the login is taken; the login
      // field is then ignored.
      const isSigned = isTicked(fields.etp)
      const login = isSigned ? signerOf(password) : textOf(fields.login)
      const user = [...firm.table(users)].find((one) => one.login === login)
      // An unknown login and a wrong password give the same refusal.
      if (!user || (!isSigned && user.pwd !== password))
        throw new Refusal(403, { title: 'Вход не выполнен', mess: 'Неверный логин или пароль' })
      return signedInAs(user, call)
    }),
    'system/logout': ({ firm, token }) => closeSession(firm, token),
  },

  handlers: {
    'system/crmlist': takes(['v', 'getAccess'], (call) => {
      const user = call.firm.table(users).find(call.uid)!
      const access = accessOf(call.firm, user)
      // With getAccess the client gets the full rights and profile, otherwise the session data
      // with just the stamp of the rights. The modules receive empty fields, so they do not see
      // those of this call.
      return isTicked(call.fields.getAccess)
        ? { access, user: profile(call.firm, user) }
        : { ...sessionData({ ...call, fields: {} }), access: stamp(access) }
    }),
    'dashboard/data/indicators': takes(['uid'], (call) => {
      // A missing or zero uid means the caller's own indicators.
      const counted = { ...call, fields: {}, uid: numberOf(call.fields.uid) || call.uid }
      // The first part ensures that the reply has a badge object even if no module supplies one.
      return merged([{ badge: {} }, ...call.firm.modules.map((module) => module.indicators?.(counted) ?? {})])
    }),
  },

  everybodyMay: 'all',
  engineerMay: { dashboard: [] },
})

/** Opens a session and gives the reply of a sign-in. */
export function signedInAs(user: Row, { firm, userAgent }: Pick<Call, 'firm' | 'userAgent'>) {
  // Checked before openSession, so a dismissed employee leaves no session behind. It stands here
  // and not in the handler because the function is exported and other ways of signing in need it
  // too.
  if (user.status === dismissed)
    throw new Refusal(403, { title: 'Вход не выполнен', mess: 'Сотрудник уволен, доступ заблокирован' })
  const access = accessOf(firm, user)
  const token = openSession(firm, user.id)
  noteSession(firm, token, userAgent)
  return { token, access, user: profile(firm, user), lastChange: stamp(access) }
}

/**
 * Settings named in unshared stay on the server; the rest of the pane is passed on.
 */
const sharedSettings = (firm: Firm, path: string, pane: SettingsPane) =>
  Object.fromEntries(
    Object.entries(settingsOf(firm, path, pane)).filter(([name]) => !pane.unshared?.includes(name)),
  )

/** Lists and settings of all modules, put together. */
function sessionData(call: Call) {
  const { modules } = call.firm
  // A pane is sent under the name in its shared property; one without that name adds nothing.
  const shared = modules
    .flatMap(({ settings = {} }) => Object.entries(settings))
    .map(([path, pane]) => (pane.shared ? { [pane.shared]: sharedSettings(call.firm, path, pane) } : {}))
  return merged([
    { RemoteID: call.remoteId, sets: merged([{ system: { version } }, ...shared]) },
    ...modules.map((module) => module.session?.(call) ?? {}),
  ])
}

/**
 * The department's text is repeated as depname beside the joined fields of the user.
 */
function profile(firm: Firm, { id }: Row) {
  const shown = firm.table(users).shown(id)
  return { ...shown, depname: shown?.department_txt }
}

/** Rights as the client holds them: path → level, and `rx__` + path → sub-rights. */
function accessOf(firm: Firm, { id }: Row) {
  const { access, rx } = rightsOf(firm, id)
  // The prefix keeps sub-rights apart from the level of the same path: system/ats/blacklist gives
  // rx__system/ats/blacklist.
  const subRights = Object.entries(rx).map(([path, granted]) => [`rx__${path}`, granted])
  return { ...access, ...Object.fromEntries(subRights) }
}

/** Changes with the rights, so that a client knows when to read them again. */
const stamp = (access: object) => createHash('md5').update(JSON.stringify(access)).digest('hex')
