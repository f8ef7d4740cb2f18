import { allFindings } from './act/act.ts'
import { actOf, itemsOf } from './assessment/act.ts'
import { followVisualCheck, resultText, type TestedLift, uneditedResults } from './assessment/result-texts.ts'
import { reviewSince } from './assessment/verdict.ts'
import { type Catalogue, noCatalogue } from './contradictions.ts'
import { isRecord, type OlderKeys, type TestDocument } from './document.ts'
import { isSwitch } from './main-parameters.ts'

/** A document that is filled on several pages. */
export interface Versions {
  /** As the server held it when this page last knew. Another one is what this page sent without getting an answer. */
  known: TestDocument[]
  /** As the server holds it now. */
  stored: TestDocument
  own: TestDocument
  /** The own one without what the user has changed on this page, be it saved or not. */
  before: TestDocument
}

/** The key of a block; where its entries are merged one by one, those of the entry follow. */
export type Place = string[]

/** What was changed on the server, and what of that would take something from the user. */
export interface Changes {
  theirs: Place[]
  disputed: Place[]
}

/**
 * The tables whose entries don't depend on each other, with the number of keys that lead to one. The others change as a
 * whole: the phase-zero loop has one layout, the checks and the act's texts follow from each other, notes are numbered
 * anew, and a lift that carries nobody special loses all marks of that table.
 */
const depths: Record<string, number | undefined> = {
  ...{ tab2: 1, techdoc: 1, requirements: 1, metal: 1, visualelka: 1, devcheck: 1 },
  ...{ caeit: 1, grounding: 1, testLift: 1, techrec: 2, pribors: 1, main: 1, tlx: 1 },
}

/**
 * Compares the versions place by place. The act and what its findings mark are one, and so are a block's present and its
 * older key.
 */
export function changesIn(
  { known, stored, own, before }: Versions,
  catalogue: Catalogue = noCatalogue,
  olderKeys: OlderKeys = {},
): Changes {
  const versions = [...known, stored, own]
  const older = Object.values(olderKeys)
  // Nobody removes a whole block: one that the server lacks is still to be saved.
  const keys = Object.keys(stored).filter((key) => !older.includes(key))
  const places = keys.flatMap((key) => placesIn(versions, [key], depths[key]))
  const marked = new Set(versions.flatMap((one) => markedIn(one, catalogue)).map(String))
  const nameOf = (place: Place) => {
    const name = String(switchedBy(place) ?? place)
    return marked.has(name) ? 'act' : name
  }
  const groups = [...new Set(places.map(nameOf))].map((name) =>
    places.filter((place) => nameOf(place) === name),
  )
  const differ = (group: Place[], one: TestDocument, other: TestDocument) =>
    group.some((place) => !isSame(at(one, place), at(other, place)))
  const changed = groups.filter(
    (group) => differ(group, own, stored) && known.every((one) => differ(group, one, stored)),
  )
  // What was saved counts too: a save of the other page that was on its way meanwhile has put back what stood before.
  const isDisputed = (group: Place[]) =>
    group.some((place) => isTaken(at(own, place), at(before, place), at(stored, place)))
  const withOlder = ([key = '', ...entry]: Place) =>
    olderKeys[key] && !entry.length ? [[key], [olderKeys[key]]] : [[key, ...entry]]
  return {
    theirs: changed
      .filter((group) => !isDisputed(group))
      .flat()
      .flatMap(withOlder),
    disputed: changed.filter(isDisputed).flat().flatMap(withOlder),
  }
}

const at = (document: TestDocument, place: Place): unknown =>
  place.reduce<unknown>((block, key) => Object(block)[key], document)

function placesIn(versions: TestDocument[], place: Place, depth = 0): Place[] {
  if (!depth) return [place]
  const entries = new Set(versions.flatMap((one) => Object.keys(Object(at(one, place)))))
  return [...entries].flatMap((entry) => placesIn(versions, [...place, entry], depth - 1))
}

/** The table whose marks follow a main parameter. */
const switchedBy = ([block, key = '']: Place): Place | undefined =>
  block === 'main' && isSwitch(key) ? [key] : undefined

/** The act, and what its findings stand for in the tables. */
function markedIn(document: TestDocument, catalogue: Catalogue): Place[] {
  const [findings, items] = [allFindings(document), itemsOf(document)]
  return [
    ['act'],
    ...findings.map(({ rid }) => ['tab2', String(rid)]),
    ...items.map(({ tab, tv }) => (depths[tab] ? [tab, String(tv)] : [tab])),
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

/** Whether the stored content lacks a change that was made here. */
function isTaken(own: unknown, before: unknown, stored: unknown): boolean {
  if (isSame(own, before) || isSame(own, stored)) return false
  if (typeof own !== 'object' || typeof stored !== 'object') return true
  const [mine, earlier, theirs] = [Object(own), Object(before), Object(stored)]
  return Object.keys({ ...mine, ...earlier }).some((key) => isTaken(mine[key], earlier[key], theirs[key]))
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
  for (const key of uneditedResults(concluded)) actOf(own)[key] = resultText(key, own, lift)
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
  if (!isRecord(block) || !isRecord(now)) own[key] = now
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
