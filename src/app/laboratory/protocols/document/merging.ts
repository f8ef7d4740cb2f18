import { allFindings } from './act/act.ts'
import { itemsOf } from './assessment/act.ts'
import { type Catalogue, noCatalogue } from './contradictions.ts'
import { isRecord, type OlderKeys, type TestDocument } from './document.ts'

/** A document that two testers fill, each on a page of his own. */
export interface Versions {
  /** As the server held it when this page last knew. Another one is what this page sent without getting an answer. */
  known: TestDocument[]
  /** As the server holds it now. */
  stored: TestDocument
  own: TestDocument
  /** The own one without what the user has changed on this page, be it saved or not. */
  before: TestDocument
}

/** What was changed on the server, and what of that would take something from the user. */
export interface Changes {
  theirs: string[]
  disputed: string[]
}

/**
 * Compares the versions block by block. The act and the blocks that its findings mark are one, and so are a block's
 * present and its older key.
 */
export function changesIn(
  { known, stored, own, before }: Versions,
  catalogue: Catalogue = noCatalogue,
  olderKeys: OlderKeys = {},
): Changes {
  const older = Object.values(olderKeys)
  // Nobody removes a whole block: one that the server lacks is still to be saved.
  const keys = Object.keys(stored).filter((key) => !older.includes(key))
  const marked = new Set([...known, stored, own].flatMap((one) => markedIn(one, catalogue)))
  const groups = [
    keys.filter((key) => marked.has(key)),
    ...keys.filter((key) => !marked.has(key)).map((key) => [key]),
  ]
  const differ = (group: string[], one: TestDocument, other: TestDocument) =>
    group.some((key) => !isSame(one[key], other[key]))
  const changed = groups.filter(
    (group) => differ(group, own, stored) && known.every((one) => differ(group, one, stored)),
  )
  // What was saved counts too: a save of the other page that was on its way meanwhile has put back what stood before.
  const isDisputed = (group: string[]) => group.some((key) => isTaken(own[key], before[key], stored[key]))
  const withOlder = (key: string) => (olderKeys[key] ? [key, olderKeys[key]] : [key])
  return {
    theirs: changed
      .filter((group) => !isDisputed(group))
      .flat()
      .flatMap(withOlder),
    disputed: changed.filter(isDisputed).flat().flatMap(withOlder),
  }
}

/** The act, and what its findings stand for in the tables. */
function markedIn(document: TestDocument, catalogue: Catalogue): string[] {
  const [findings, items] = [allFindings(document), itemsOf(document)]
  return [
    'act',
    ...(findings.some(({ rid }) => Number(rid) > 0) ? ['tab2'] : []),
    ...items.map(({ tab }) => tab),
    ...([...findings, ...items].some((one) => catalogue.visualItemOf(one)) ? ['visualelka'] : []),
  ]
}

const isEmptyOrRecord = (value: unknown) => value === undefined || typeof value === 'object'

/** What is empty may come as null or as a list. */
export function isSame(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (!isEmptyOrRecord(one) || !isEmptyOrRecord(other)) return false
  const [first, second] = [Object(one), Object(other)]
  return Object.keys({ ...first, ...second }).every((key) => isSame(first[key], second[key]))
}

/** Whether the stored content lacks a change that was made here. */
function isTaken(own: unknown, before: unknown, stored: unknown): boolean {
  if (isSame(own, before) || isSame(own, stored)) return false
  if (typeof own !== 'object' || typeof stored !== 'object') return true
  const [mine, earlier, theirs] = [Object(own), Object(before), Object(stored)]
  return Object.keys({ ...mine, ...earlier }).some((key) => isTaken(mine[key], earlier[key], theirs[key]))
}

/** Puts stored blocks in place of own ones. Whoever holds a block goes on with its new content. */
export function takeBlocks(own: TestDocument, stored: TestDocument, keys: string[]): void {
  for (const key of keys) {
    const [block, now] = [own[key], structuredClone(stored[key])]
    if (now === undefined) continue
    if (!isRecord(block) || !isRecord(now)) own[key] = now
    else {
      for (const name of Object.keys(block)) Reflect.deleteProperty(block, name)
      Object.assign(block, now)
    }
  }
}
