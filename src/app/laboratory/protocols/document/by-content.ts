import { isRecord, type TestDocument } from './document.ts'
import { type Entries, listed } from './entries.ts'

/** The key of a block; where its entries are merged one by one, those of the entry follow. */
export type Place = string[]

export const at = (document: TestDocument, place: Place): unknown =>
  place.reduce<unknown>((block, key) => Object(block)[key], document)

const actLists = ['crit', 'def', 'items']

export const isList = (key: string) => key === 'zmt' || actLists.includes(key)

/**
 * The document with the findings, items and notes of its act under what they say: their numbers change with every one that
 * is added or removed before them.
 */
export function byContent(document: TestDocument): TestDocument {
  const { act, zmt } = document
  const compared = { ...document }
  if (zmt) compared.zmt = entriesByContent(zmt)
  if (isRecord(act)) {
    const lists = Object.entries(act).filter(([key]) => actLists.includes(key))
    compared.act = {
      ...act,
      ...Object.fromEntries(lists.map(([key, list]) => [key, entriesByContent(list)])),
    }
  }
  return compared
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

/** What an entry says, from the content that it stands under. */
export const textIn = (content: string) => /^text: (.+)$/m.exec(content)?.[1]

/** Whether it is an entry of a list, whose number may change when others come or go. */
export const isInList = ([block, key = '']: Place) =>
  block === 'zmt' || (block === 'act' && actLists.includes(key))
