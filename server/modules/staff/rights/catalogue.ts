import type { Firm } from '#server/authoring.ts'
import { names } from './names.ts'

const nameOf = (key: string) => names[key] ?? key

const labelled = (keys: string[]) => Object.fromEntries(keys.map((key) => [key, nameOf(key)]))

/** A module's own methods stand before its parts. */
const placeOf = (method: string) =>
  method
    .split('/')
    .map(nameOf)
    .join('/')
    .replace(/[^/]*$/, ' $&')

const byPlace = (one: string, other: string) => (placeOf(one) < placeOf(other) ? -1 : 1)

/** Every path that needs a right, with the levels and sub-rights that the modules name for it. */
export function catalogue({ routes, modules }: Firm) {
  const described = Object.fromEntries(modules.flatMap(({ rights = {} }) => Object.entries(rights)))
  const starting = Object.fromEntries(modules.flatMap(({ engineerMay = {} }) => Object.entries(engineerMay)))
  const guarded = [...routes].filter(([, { needs }]) => needs === 'right').map(([path]) => path)
  const methods = [...new Set([...guarded, ...Object.keys(starting), ...Object.keys(described)])].sort(
    byPlace,
  )
  const entryOf = (method: string, index: number) => {
    const { rt = null, rx: own } = described[method] ?? {}
    const rx = { ...labelled(method.endsWith('/settings') ? ['edit'] : (starting[method] ?? [])), ...own }
    const path = method.split('/').map(nameOf)
    const restriction = (rt ? 1 : 0) + (Object.keys(rx).length ? 2 : 0)
    return [method, { id: index + 1, desc: path.slice(-2).join(': '), path, restriction, rt, rx }]
  }
  return Object.fromEntries(methods.map(entryOf))
}
