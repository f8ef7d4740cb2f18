import { createHash } from 'node:crypto'
import { version } from '../../version.ts'
import { type Call, defineModule, Refusal, type Row } from '../engine/definition/definitions.ts'
import { merged } from '../engine/definition/merged.ts'
import type { Firm } from '../engine/firm.ts'
import { routesOf } from '../engine/routes.ts'
import { closeSession, openSession } from '../engine/sessions.ts'
import { settingsOf } from '../engine/settings.ts'
import { isTicked, textOf } from '../http/fields.ts'
import { signerOf } from '../outside/signature.ts'
import { users } from './system.ts'

/** Signing in and out, and what every window learns after that. */
export default defineModule({
  openHandlers: {
    'auth/gettoken': ({ fields, firm }) => {
      const password = Buffer.from(textOf(fields.pwd), 'base64').toString('utf8')
      const isSigned = isTicked(fields.etp)
      const login = isSigned ? signerOf(password) : textOf(fields.login)
      const user = [...firm.table(users)].find((one) => one.login === login)
      if (!user || (!isSigned && user.pwd !== password))
        throw new Refusal(403, { title: 'Вход не выполнен', mess: 'Неверный логин или пароль' })
      const access = rightsOf(firm, user)
      return {
        token: openSession(firm, user.id),
        access,
        user: profile(firm, user),
        lastChange: stamp(access),
      }
    },
    'system/logout': ({ firm, token }) => closeSession(firm, token),
  },

  handlers: {
    'system/crmlist': (call) => {
      const user = call.firm.table(users).find(call.uid)!
      const access = rightsOf(call.firm, user)
      return isTicked(call.fields.getAccess)
        ? { access, user: profile(call.firm, user) }
        : { ...sessionData(call), access: stamp(access) }
    },
    'dashboard/data/indicators': (call) =>
      merged([{ badge: {} }, ...call.firm.modules.map((module) => module.indicators?.(call) ?? {})]),
  },

  engineerMay: { dashboard: [] },
})

/** Lists and settings of all modules, put together. */
function sessionData(call: Call) {
  const { modules } = call.firm
  const shared = modules
    .flatMap(({ settings = {} }) => Object.entries(settings))
    .map(([path, pane]) => (pane.shared ? { [pane.shared]: settingsOf(call.firm, path, pane) } : {}))
  return merged([
    { RemoteID: call.remoteId, sets: merged([{ system: { version } }, ...shared]) },
    ...modules.map((module) => module.session?.(call) ?? {}),
  ])
}

function profile(firm: Firm, { id }: Row) {
  const shown = firm.table(users).shown(id)
  return { ...shown, depname: shown?.department_txt }
}

/** An administrator may use whatever there is; everybody else what the modules grant the engineer. */
function rightsOf({ modules }: Firm, { adm }: Row): Record<string, number | string[]> {
  const granted = modules.flatMap(({ engineerMay = {} }) => Object.entries(engineerMay))
  if (adm) {
    const paths = [...Object.keys(routesOf(modules).signedIn), ...granted.map(([path]) => path)]
    return Object.fromEntries(paths.map((path) => [path, 1]))
  }
  return Object.fromEntries(
    granted.flatMap(([path, subRights]) => [
      [path, 1],
      [`rx__${path}`, subRights],
    ]),
  )
}

/** Changes with the rights, so that a client knows when to read them again. */
const stamp = (access: object) => createHash('md5').update(JSON.stringify(access)).digest('hex')
