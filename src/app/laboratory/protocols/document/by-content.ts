import type { TestDocument } from './document.ts'
import { type Entries, listed } from './entries.ts'

const actLists = ['crit', 'def', 'items']

/** Whether the keys lead to a list, or to an entry of one. */
export const isInList = ([block, key = '']: string[]) =>
  block === 'zmt' || (block === 'act' && actLists.includes(key))

/**
 * The document with the entries of its lists (findings, items, notes) under their content instead of their number, which
 * changes when others are added or removed. Each table is in it once, whatever its older key.
 */
export function byContent(document: TestDocument): TestDocument {
  const blocks = Object.entries(Object.getOwnPropertyDescriptors(document))
  const compared: TestDocument = Object.fromEntries(
    blocks.flatMap(([key, { get, value }]) => (get ? [] : [[key, value]])),
  )
  const { act, zmt } = compared
  const lists = actLists.map((key) => [key, entriesByContent(Object(act)[key])])
  return { ...compared, act: { ...act, ...Object.fromEntries(lists) }, zmt: entriesByContent(zmt) }
}

function entriesByContent<T>(entries: Entries<T> | undefined): Record<string, T> {
  const compared: Record<string, T> = {}
  for (const entry of listed(entries)) {
    const filled = Object.entries(Object(entry)).filter(([, value]) => value !== null && value !== undefined)
    let content = filled
      .map(([key, value]) => `${key}: ${value}`)
      .toSorted()
      .join('\n')
    while (content in compared) content += '\n'
    compared[content] = entry
  }
  return compared
}

export const isBranch = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

const isEmptyOrRecord = (value: unknown) => value === undefined || typeof value === 'object'

/** For comparing: a number may be stored as text, and a missing one as 0 or as an empty text. */
const textOf = (value: unknown) => (Number(value) === 0 && typeof value !== 'boolean' ? '' : String(value))

/** An empty block may come as null or as a list. */
export function isSame(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (!isEmptyOrRecord(one) && !isEmptyOrRecord(other)) return textOf(one) === textOf(other)
  if (!isEmptyOrRecord(one) || !isEmptyOrRecord(other)) return false
  const [first, second] = [Object(one), Object(other)]
  return Object.keys({ ...first, ...second }).every((key) => isSame(first[key], second[key]))
}
