import { allFindings } from './act/act.ts'
import { actOf, itemsOf } from './assessment/act.ts'
import {
  followVisualCheck,
  resultText,
  type TestedLift,
  uneditedResults,
  withoutConcluded,
} from './assessment/result-texts.ts'
import { reviewSince, verdictOf } from './assessment/verdict.ts'
import { type Catalogue, noCatalogue } from './contradictions.ts'
import { isRecord, type OlderKeys, type TestDocument } from './document.ts'
import { type Entries, listed } from './entries.ts'
import { isSwitch } from './main-parameters.ts'

/** A document that is filled on several pages. */
export interface Versions {
  /** As the server held it when this page last knew. Another one is what this page sent without getting an answer. */
  known: TestDocument[]
  /** What has been replaced since, and may have come back by a save that was slow or crossed another one. */
  overtaken?: TestDocument[]
  /** As the server holds it now. */
  stored: TestDocument
  own: TestDocument
  /** The own one without what the user has changed on this page, be it saved or not. */
  before: TestDocument
  /** What was saved here may be replaced unasked; otherwise all that the user has changed is asked about. */
  saved?: TestDocument
}

/** The key of a block; where its entries are merged one by one, those of the entry follow. */
export type Place = string[]

/** What was changed on the server, and what of that would take something from the user. */
export interface Changes {
  theirs: Place[]
  disputed: Place[]
}

/**
 * The tables whose entries don't depend on each other, and so are merged one by one. The others change as a whole: the
 * phase-zero loop has one layout, and the act's lists and the notes are numbered anew.
 */
const mergedByEntry =
  'tab2 techdoc requirements sedentary fire metal safety elv visualelka devcheck caeit grounding testLift pribors main tlx'.split(
    ' ',
  )

/** How many keys lead to what is merged: in the technical record these are what was measured, and at which stop. */
const keysBelow = (table: string) => (table === 'techrec' ? 2 : Number(mergedByEntry.includes(table)))

/** Compares the versions place by place. A block's present and its older key are one. */
export function changesIn(
  { known, overtaken = [], stored, own, before, saved = before }: Versions,
  catalogue: Catalogue = noCatalogue,
  olderKeys: OlderKeys = {},
): Changes {
  const older = Object.values(olderKeys)
  // Nobody removes a whole block: one that the server lacks is still to be saved.
  const blocks = Object.keys(stored).filter((key) => !older.includes(key))
  const differ = (group: Place[], one: TestDocument, other: TestDocument) =>
    group.some((place) => !isSame(at(one, place), at(other, place)))
  const changed = groupsIn([...known, stored, own], blocks, catalogue).filter(
    (group) => differ(group, own, stored) && known.every((one) => differ(group, one, stored)),
  )
  // What the act concludes from the tables is concluded anew: nobody is asked about that alone.
  const ownWork = withoutConcluded(own)
  const storedWork = withoutConcluded(stored)
  const workBefore = withoutConcluded(before)
  const savedWork = withoutConcluded(saved)
  const earlier = [
    ...known.map(withoutConcluded),
    ...overtaken.map(withoutConcluded).filter((one) => isBack(one, storedWork, ownWork, workBefore)),
  ]
  const lacksSince = (start: TestDocument, group: Place[]) =>
    group.some((place) => isTaken(at(ownWork, place), at(start, place), at(storedWork, place)))
  const isEarlier = (group: Place[]) => earlier.some((one) => !differ(group, one, storedWork))
  const withOlder = (place: Place): Place[] => {
    const olderKey = place.length === 1 && olderKeys[place[0]!]
    return olderKey ? [place, [olderKey]] : [place]
  }
  const placesOf = (groups: Place[][]) =>
    groups
      .flat()
      .filter((place) => differ([place], own, stored))
      .flatMap(withOlder)
  // What the user has changed here stays where the server merely holds what was there before.
  const coming = changed.filter((group) => !lacksSince(workBefore, group) || !isEarlier(group))
  return {
    theirs: placesOf(coming.filter((group) => !lacksSince(savedWork, group))),
    disputed: placesOf(coming.filter((group) => lacksSince(savedWork, group))),
  }
}

const isList = (place: Place) => ['act crit', 'act def', 'act items', 'zmt'].includes(place.join(' '))

/**
 * Where both pages have added findings or notes, all of them stay and nobody is asked. Gives the stored document with
 * those of this page, and the places that come from it; nothing where an entry has gone or changed, where both have
 * changed anything else alike, or where a verdict speaks of the findings of one page.
 */
export function joined(
  { known, stored, own, before, saved = before }: Versions,
  disputed: Place[],
): { both: TestDocument; places: Place[] } | undefined {
  const versions = [known[0]!, stored, own, saved]
  if (known.length > 1 || versions.some(({ act }) => verdictOf(act ?? {}))) return
  const [first, there, here, start] = versions.map(withoutConcluded)
  const places = disputed.flatMap((place) =>
    String(place) === 'act' ? placesIn([there!, here!], place, 1) : [place],
  )
  const lists = places.filter(isList)
  const both = structuredClone(stored)
  for (const place of lists) {
    const entriesIn = (one: TestDocument) => listed(at(one, place) as Entries<object>)
    const lacking = (one: TestDocument, other: TestDocument) =>
      entriesIn(one).filter((entry) => !entriesIn(other).some((held) => isSame(held, entry)))
    if ([first!, start!].some((one) => [there!, here!].some((now) => lacking(one, now).length))) return
    const entries = [...entriesIn(there!), ...lacking(here!, there!)]
    const isMap = !Array.isArray(at(stored, place))
    takeEntry(both, place, isMap ? Object.fromEntries(entries.map((one, key) => [key + 1, one])) : entries)
  }
  const theirs = places.filter((place) => !isList(place) && !isSame(at(there!, place), at(first!, place)))
  if (theirs.some((place) => isTaken(at(here!, place), at(start!, place), at(there!, place)))) return
  return { both, places: [...lists, ...theirs] }
}

/**
 * All places of some blocks, in groups that change together: the act with what the findings mark that have come, gone or
 * changed, and a main parameter that was chosen anew with the table whose marks follow it.
 */
function groupsIn(versions: TestDocument[], blocks: string[], catalogue: Catalogue): Place[][] {
  const nameOf = (place: Place) => String(switchedWith(place, versions) ?? place)
  const marked = new Set([['act'], ...markedIn(versions, catalogue)].map(nameOf))
  const groups = new Map<string, Place[]>()
  for (const place of blocks.flatMap((key) => placesIn(versions, [key], keysBelow(key)))) {
    const group = marked.has(nameOf(place)) ? 'act' : nameOf(place)
    groups.set(group, [...(groups.get(group) ?? []), place])
  }
  return [...groups.values()]
}

const at = (document: TestDocument, place: Place): unknown =>
  place.reduce<unknown>((block, key) => Object(block)[key], document)

function placesIn(versions: TestDocument[], place: Place, depth: number): Place[] {
  if (!depth) return [place]
  const entries = new Set(versions.flatMap((one) => Object.keys(Object(at(one, place)))))
  return [...entries].flatMap((entry) => placesIn(versions, [...place, entry], depth - 1))
}

/** The table of marks that a place belongs to, where the main parameter that they follow was chosen anew. */
function switchedWith([block = '', key = '']: Place, versions: TestDocument[]): string | undefined {
  const table = block === 'main' ? key : block
  const choices = versions.map(({ main }) => isSwitch(table) && main?.[table])
  if (choices.some((choice) => !isSame(choice, choices[0]))) return table
}

/** What those findings stand for in the tables that not all versions have alike. */
function markedIn(versions: TestDocument[], catalogue: Catalogue): Place[] {
  const differing = <T>(lists: T[][]) =>
    lists.flat().filter((one) => !lists.every((list) => list.some((other) => isSame(one, other))))
  const [findings, items] = [differing(versions.map(allFindings)), differing(versions.map(itemsOf))]
  return [
    ...findings.map(({ rid }) => ['tab2', String(rid)]),
    ...items.map(({ tab, tv }) => (keysBelow(tab) ? [tab, String(tv)] : [tab])),
    ...[...findings, ...items].map((one) => ['visualelka', String(catalogue.visualItemOf(one))]),
  ]
}

const isEmptyOrRecord = (value: unknown) => value === undefined || typeof value === 'object'

/** What is empty may come as null or as a list, and a number as text. */
export function isSame(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (!isEmptyOrRecord(one) && !isEmptyOrRecord(other)) return String(one) === String(other)
  if (!isEmptyOrRecord(one) || !isEmptyOrRecord(other)) return false
  const [first, second] = [Object(one), Object(other)]
  return Object.keys({ ...first, ...second }).every((key) => isSame(first[key], second[key]))
}

/**
 * Whether a late or crossing save has brought back what the user had before: then all that he has changed since is gone,
 * while somebody who puts back a value of his own leaves the rest.
 */
export function isBack(earlier: unknown, stored: unknown, own: unknown, before: unknown): boolean {
  if (isSame(own, before) || isSame(own, earlier) || isSame(stored, earlier)) return true
  if (![own, earlier, stored].every(isRecord)) return false
  const [mine, then, now, first] = [Object(own), Object(earlier), Object(stored), Object(before)]
  return Object.keys({ ...mine, ...then }).every((key) => isBack(then[key], now[key], mine[key], first[key]))
}

/** Whether the stored content lacks a change that was made here. */
function isTaken(own: unknown, before: unknown, stored: unknown): boolean {
  if (isSame(own, before) || isSame(own, stored)) return false
  if (typeof own !== 'object' || typeof stored !== 'object') return true
  const [mine, earlier, theirs] = [Object(own), Object(before), Object(stored)]
  return Object.keys({ ...mine, ...earlier }).some((key) => isTaken(mine[key], earlier[key], theirs[key]))
}

/** A first value that the user has put back is his as well: it stands in place of what he had saved meanwhile. */
export function notePutBack(own: TestDocument, before: TestDocument, saved: TestDocument): void {
  for (const [key, value] of Object.entries(withoutConcluded(saved))) {
    const [mine, earlier] = [own[key], before[key]]
    if (isSame(mine, value)) continue
    if (isSame(mine, earlier)) before[key] = structuredClone(value)
    else if (isRecord(mine) && isRecord(earlier) && isRecord(value))
      notePutBack(mine as TestDocument, earlier as TestDocument, value as TestDocument)
  }
}

/**
 * Brings in what another page has saved. The tables may then come from both pages, and what the act has concluded from
 * those of one is concluded anew.
 */
export function merge(
  own: TestDocument,
  stored: TestDocument,
  places: Place[],
  lift: TestedLift,
  catalogue?: Catalogue,
): void {
  const concluded = places.some(([key]) => key === 'act') ? stored : structuredClone(own)
  takePlaces(own, stored, places)
  if (!places.length || isSame(own, stored)) return
  for (const key of uneditedResults(own)) actOf(own)[key] = resultText(key, own, lift)
  followVisualCheck(own)
  reviewSince(concluded, own, lift, catalogue)
}

/** Puts stored content in place of the own one. Whoever holds a block goes on with its new content. */
export function takePlaces(own: TestDocument, stored: TestDocument, places: Place[]): void {
  for (const place of places) {
    const now = structuredClone(at(stored, place))
    if (place.length > 1) takeEntry(own, place, now)
    else if (now !== undefined) takeBlock(own, place[0]!, now)
  }
}

function takeBlock(own: TestDocument, key: string, now: unknown): void {
  const block = own[key]
  if (!isRecord(block) || !isRecord(now) || Array.isArray(block)) own[key] = now
  else {
    for (const name of Object.keys(block)) Reflect.deleteProperty(block, name)
    Object.assign(block, now)
  }
}

function takeEntry(holder: Record<string, unknown>, [key = '', ...entry]: Place, now: unknown): void {
  if (entry.length) {
    const block = isRecord(holder[key]) ? holder[key] : {}
    if (block !== holder[key]) holder[key] = block
    takeEntry(block as Record<string, unknown>, entry, now)
  } else if (now === undefined) delete holder[key]
  else holder[key] = now
}
