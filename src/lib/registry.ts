/**
 * The functions that markup may call. Markup contains no code: it names a function, or the path of one within an
 * exposed object.
 */
export type Handler = (...values: never[]) => unknown

const named = new Map<string, unknown>()

export const nullf = () => {}

/** Makes an object or a function reachable by name, for markup, for a deployment's scripts and for the console. */
export function expose<T>(name: string, value: T): T {
  named.set(name, value)
  if (typeof window !== 'undefined') Object.assign(window, { [name]: value })
  return value
}

function ownMember(owner: unknown, name: string): unknown {
  if ((typeof owner !== 'object' && typeof owner !== 'function') || owner === null) return undefined
  if (Object.hasOwn(owner, name)) return (owner as Record<string, unknown>)[name]
  const kind = Object.getPrototypeOf(owner)
  const isClassMethod =
    kind && kind !== Object.prototype && kind !== Function.prototype && name !== 'constructor'
  return isClassMethod && Object.hasOwn(kind, name) ? (owner as Record<string, unknown>)[name] : undefined
}

/** An object that a deployment's scripts have added to the window. The browser's own objects have other type names. */
function globalObject(name: string): unknown {
  const found = Object.hasOwn(globalThis, name) ? Reflect.get(globalThis, name) : undefined
  return Object.prototype.toString.call(found) === '[object Object]' ? found : undefined
}

/** The value at a dotted path of exposed names and global objects; undefined when the path breaks off. */
export function getValue(path: string): unknown {
  const [first = '', ...rest] = path.trim().split('.')
  return rest.reduce(ownMember, named.get(first) ?? globalObject(first))
}

/** The function at a dotted path, bound to the object that holds it; undefined when there is none. */
export function handlerNamed(path: string | null | undefined): Handler | undefined {
  if (!path) return undefined
  const found = getValue(path)
  if (typeof found !== 'function') return undefined
  const owner = path.includes('.') ? getValue(path.slice(0, path.lastIndexOf('.'))) : undefined
  return found.bind(owner)
}

export const returnFunc = (path: string): Handler => handlerNamed(path) ?? nullf
