/** The fields of a request: texts, nested as their bracketed names say. */
export type Sent = string | Sent[] | SentRecord
export type SentRecord = { [name: string]: Sent }

export function nested(pairs: Iterable<[string, string]>): SentRecord {
  const root: SentRecord = Object.create(null)
  for (const [name, value] of pairs) put(root, steps(name), value)
  return recordOf(settled(root))
}

/** Values of a JSON body become texts too, so that handlers need not know how a request was encoded. */
export function fromJson(value: unknown): Sent {
  if (Array.isArray(value)) return value.map(fromJson)
  if (value === null || value === undefined) return ''
  if (typeof value !== 'object') return String(value)
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, fromJson(member)]))
}

export const textOf = (sent: Sent | undefined): string => (typeof sent === 'string' ? sent : '')

export const numberOf = (sent: Sent | undefined): number =>
  Number(textOf(sent).replaceAll(/\s/g, '').replace(',', '.')) || 0

/** `a[]=` alone means an empty list. */
export function listOf(sent: Sent | undefined): string[] {
  const entries = typeof sent === 'object' ? Object.values(sent) : [sent]
  return entries.map(textOf).filter((entry) => entry !== '')
}

export const recordOf = (sent: Sent | undefined): SentRecord =>
  typeof sent === 'object' ? Object.fromEntries(Object.entries(sent)) : {}

export const isTicked = (sent: Sent | undefined): boolean => !['', '0', 'false'].includes(textOf(sent))

/** `a[b][]` means the next free index of `b` in `a`. */
function steps(name: string): string[] {
  const bracketed = /^([^[]+)((?:\[[^\]]*\])+)$/.exec(name)
  if (!bracketed) return [name]
  const [, first = '', rest = ''] = bracketed
  return [first, ...rest.slice(1, -1).split('][')]
}

function put(branch: SentRecord, [step = '', ...rest]: string[], value: string) {
  const name = step === '' ? String(Object.keys(branch).length) : step
  if (rest.length === 0) {
    branch[name] = value
    return
  }
  const next = branch[name]
  const deeper: SentRecord = typeof next === 'object' && !Array.isArray(next) ? next : Object.create(null)
  branch[name] = deeper
  put(deeper, rest, value)
}

function settled(sent: Sent): Sent {
  if (typeof sent === 'string') return sent
  const members = Object.entries(sent).map(([name, member]): [string, Sent] => [name, settled(member)])
  const isList = members.every(([name], index) => name === String(index))
  return isList ? members.map(([, member]) => member) : Object.fromEntries(members)
}
