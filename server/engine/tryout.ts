import { nested } from '../http/fields.ts'
import type { Call, Module } from './definition/definitions.ts'
import { filesIn } from './files.ts'
import { Firm } from './firm.ts'
import { notebook } from './notebook.ts'
import { routesOf } from './routes.ts'

/** Answers form fields with a module's handlers, for tests that need no server around them. */
export function tryout(module: Module) {
  const firm = new Firm({
    modules: [module],
    notebook: notebook(undefined),
    files: filesIn(undefined),
    sampleCounts: {},
  })
  const { signedIn } = routesOf([module])
  return (path: string, fields: Record<string, string> | string, isMultipart = false): unknown => {
    const call: Call = {
      path,
      fields: nested(new URLSearchParams(fields)),
      files: [],
      isMultipart,
      uid: 1,
      token: '',
      firm,
      remoteId: '0000',
      push: () => undefined,
      job: () => Promise.resolve({}),
    }
    return signedIn[path]?.(call)
  }
}
