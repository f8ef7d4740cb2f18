import { nested } from '../http/fields.ts'
import type { Call, Module } from './definition/definitions.ts'
import { entity } from './definition/definitions.ts'
import { number } from './definition/field-kinds.ts'
import { Firm } from './firm.ts'
import { unknownIn } from './routes.ts'

const administrator = entity({
  path: 'system/users',
  fields: { adm: number() },
  actions: {},
  samples: [{ adm: 1 }],
})

/**
 * Answers requests as an administrator, with these modules only: for tests that need no running server. Throws when a
 * request holds something that the modules don't declare.
 */
export function tryout(...modules: Module[]) {
  const hasStaff = modules.some(({ entities }) => entities?.some(({ path }) => path === administrator.path))
  const firm = new Firm(hasStaff ? modules : [...modules, { entities: [administrator] }])
  return (path: string, fields: Record<string, string> | string, isMultipart = false): unknown => {
    const call: Call = {
      path,
      fields: nested(new URLSearchParams(fields)),
      files: [],
      isMultipart,
      uid: 1,
      token: '',
      firm,
      origin: 'http://localhost',
      remoteId: '0000',
      push: () => undefined,
      job: () => Promise.resolve({}),
    }
    const unknown = unknownIn(call)
    if (unknown.length > 0) throw new Error(unknown.join('\n'))
    return firm.routes.get(path)?.handle(call)
  }
}
