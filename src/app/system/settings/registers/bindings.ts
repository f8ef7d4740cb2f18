import { isRecord } from '#lib/form/values.ts'

const isId = (text: string) => /^\d+$/.test(text)

const namesOf = (text: string) =>
  text
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean)

const nameOf = (entry: unknown) => String(isRecord(entry) ? (entry.title ?? entry.name ?? entry.id) : entry)

/** The departments or people that a telephone number is bound to, in the shapes in which servers tell them. */
function entriesOf(value: unknown): [id: string, name: string][] {
  if (!value) return []
  if (typeof value !== 'object') return namesOf(String(value)).map((name) => [name, name])
  if (!Array.isArray(value)) return Object.entries(value).map(([id, entry]) => [id, nameOf(entry)])
  return value.map((entry) => [String(isRecord(entry) ? entry.id : entry), nameOf(entry)])
}

/** As id → name; undefined for names without ids, which a select can't choose. */
export function boundTo(value: unknown): Record<string, string> | undefined {
  const entries = entriesOf(value)
  return entries.every(([id]) => isId(id)) ? Object.fromEntries(entries) : undefined
}

/** For people to read. */
export const boundNames = (value: unknown): string =>
  entriesOf(value)
    .map(([, name]) => name)
    .join(', ')

/** The chosen buttons of a call notice, which may come as one text. */
export const buttonsOf = (value: unknown): unknown => (typeof value === 'string' ? namesOf(value) : value)
