import { decoded } from '../session/return.ts'

/** `rk-:id` is the text `rk-` followed by the parameter `id`; a plain segment has no parameter. */
interface Segment {
  text: string
  parameter?: string
}

const split = (path: string) => path.split('/').filter(Boolean)

function parse(segment: string): Segment {
  const [text = '', parameter] = segment.split(':')
  return { text, parameter }
}

const matches = ({ text, parameter }: Segment, actual: string) =>
  parameter ? actual.length > text.length && actual.startsWith(text) : actual === text

const precision = ({ text, parameter }: Segment) => (parameter ? text.length : Number.MAX_SAFE_INTEGER)

/**
 * The first difference from the left decides: plain text wins over a parameter with a prefix, and that over a bare
 * parameter.
 */
const byPrecision = (one: Segment[], other: Segment[]) =>
  one.map((segment, index) => precision(other[index]!) - precision(segment)).find(Boolean) ?? 0

/** Finds the route of a path, independent of the order in which the routes were defined. */
export function routeTable<Route>(routes: [path: string, route: Route][]) {
  const table = new Map<string, { segments: Segment[]; route: Route }>()
  for (const [path, route] of routes) {
    const shape = split(path.replace(/:[^/]+/g, ':')).join('/')
    if (table.has(shape) && table.get(shape)?.route !== route)
      throw new Error(`Route ${path} is defined twice`)
    table.set(shape, { segments: split(path).map(parse), route })
  }

  return (path: string): { route: Route; params: Record<string, string> } | undefined => {
    const actual = split(path)
    const [best] = [...table.values()]
      .filter(({ segments }) => segments.length === actual.length)
      .filter(({ segments }) => segments.every((segment, index) => matches(segment, actual[index]!)))
      .sort((one, other) => byPrecision(one.segments, other.segments))
    if (!best) return undefined
    const params = best.segments.flatMap(({ text, parameter }, index) =>
      parameter ? [[parameter, decoded(actual[index]!.slice(text.length))]] : [],
    )
    return { route: best.route, params: Object.fromEntries(params) }
  }
}
