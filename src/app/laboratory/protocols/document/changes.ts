import { allFindings } from './act/act.ts'
import { withoutFollowing } from './act/concluded.ts'
import { itemsOf } from './assessment/act.ts'
import { verdictOf } from './assessment/verdict.ts'
import { at, isInList, isList, type Place } from './by-content.ts'
import { type Catalogue, noCatalogue } from './contradictions.ts'
import { isRecord, type OlderKeys, type TestDocument } from './document.ts'
import { switches } from './main-parameters.ts'
import { findingsAt, followsAt, keysBelow, type Marking, markedBy } from './marked.ts'
import { Mark } from './marks.ts'

/** A document that is filled on several pages; each of them by content. */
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
  /** The same with what has only followed from the lift's data. */
  unentered?: TestDocument
  /** What was saved here may be replaced unasked; otherwise all that the user has changed is asked about. */
  saved?: TestDocument
  /** Another page has changed what the lift's requirements depend on, and this one still has the earlier list. */
  isOtherLift?: boolean
}

/** What was changed on the server, and what of that would take something from the user. */
export interface Changes {
  theirs: Place[]
  disputed: Place[]
}

/** Compares the versions place by place. A block's present and its older key are one. */
export function changesIn(
  versions: Versions,
  catalogue: Catalogue = noCatalogue,
  olderKeys: OlderKeys = {},
): Changes {
  const { known, overtaken = [], stored, own, before, unentered = before, saved = unentered } = versions
  const none = { theirs: [], disputed: [] }
  // Mostly nobody else has saved anything, and the user is typing.
  if (known.some((one) => isSame(one, stored))) return none
  const isListed = listOf(versions, catalogue)
  const isGoneHere = (place: Place) => isGone(place, own, isListed)
  const isGoneThere = (place: Place) => isGone(place, stored, isListed)
  const isLasting = (place: Place) => !isGoneHere(place) && !isGoneThere(place)
  // Nobody removes a whole block: one that the server lacks is still to be saved.
  const blocks = Object.keys(stored).filter((key) => !Object.values(olderKeys).includes(key))
  const changed = groupsIn([own, stored, ...known], before, blocks, catalogue, isLasting).filter(
    (group) => differ(group, own, stored) && known.every((one) => differ(group, one, stored)),
  )

  // What the act concludes is concluded anew: nobody is asked about that alone.
  const [ownWork, storedWork, workBefore, savedWork] = [own, stored, before, saved].map(workIn)
  const lacksSince = (start: TestDocument, group: Place[]) =>
    group.some((place) => isTaken(at(ownWork!, place), at(start, place), at(storedWork!, place)))
  const lacksWork = (group: Place[]) => lacksSince(workBefore!, group)
  // A save that came late has taken everything since, also what other pages had added: nobody has changed anything.
  if (changed.some(lacksWork) && overtaken.some((one) => isSame(one, stored))) return none

  // What the user has changed here stays where the server merely holds what was there before.
  const earlier = earlierIn(versions, catalogue)
  // Both pages have given a new document the same, and only this one has changed it since.
  const isCompleted = (place: Place) =>
    known.every((one) => at(one, place) === undefined) && isSame(at(before, place), at(stored, place))
  const isEarlier = (group: Place[]) =>
    group.every(isCompleted) ||
    earlier.some((one) => {
      const isMarked = (place: Place) => !isUnmarked(place, one) || !isUnmarked(place, storedWork!)
      return !differ(group.filter(isMarked), one, storedWork!)
    })
  const coming = changed.filter(
    (group) =>
      !group.every(isGoneHere) && (group.every(isGoneThere) || !lacksWork(group) || !isEarlier(group)),
  )
  // A failed requirement stays failed, whatever this page has made of its row with the lift's new data.
  const staysFailed = (place: Place) =>
    requirementTables.includes(place[0]!) &&
    Number(at(stored, place)) === Mark.fails &&
    isSame(at(own, place), at(unentered, place))
  // What the tables complete by themselves is nobody's change, though it may not be saved yet.
  const isDisputed = (group: Place[]) => {
    const entered = group.filter((place) => !isUnmarked(place, own) && !staysFailed(place))
    return lacksWork(entered) && lacksSince(savedWork!, entered) && !group.every(isGoneThere)
  }
  const placesOf = (groups: Place[][]) =>
    groups
      .flat()
      .filter((place) => differ([place], own, stored))
      .flatMap((place) => [place, ...olderPlace(place, olderKeys)])
  return {
    theirs: placesOf(coming.filter((group) => !isDisputed(group))),
    disputed: placesOf(coming.filter(isDisputed)),
  }
}

const differ = (group: Place[], one: TestDocument, other: TestDocument) =>
  group.some((place) => !isSame(at(one, place), at(other, place)))

function olderPlace([block, ...entry]: Place, olderKeys: OlderKeys): Place[] {
  const older = !entry.length && block && olderKeys[block]
  return older ? [[older]] : []
}

/** The work that the server may hold although later work has replaced it here. */
function earlierIn(versions: Versions, catalogue: Catalogue): TestDocument[] {
  const { known, overtaken = [], stored, own, before, unentered = before } = versions
  const evidence = (one: TestDocument) => withoutMarked(workIn(one), own, catalogue)
  const [there, here, first] = [stored, own, unentered].map(evidence)
  const mayBeBack = (one: TestDocument) => {
    const [then, now, mine] = withLastingRows([evidence(one), there!, here!])
    return isBack(then, now, mine, first)
  }
  return [...known, ...overtaken.filter(mayBeBack)].map(workIn)
}

/** What people have entered: without what the act has concluded from its findings. */
const workIn = withoutFollowing

/**
 * Without what follows from a finding. Findings of two pages can have the same results, so these don't tell whose save the
 * server holds.
 */
function withoutMarked(document: TestDocument, own: TestDocument, catalogue: Catalogue): TestDocument {
  const { recomend, ...act } = document.act ?? {}
  const left: TestDocument = { ...document, act: { ...act, res: {}, recomend: { txt: recomend?.txt } } }
  for (const one of [...allFindings(own), ...itemsOf(own)])
    for (const [table = '', row = ''] of markedBy(one, catalogue))
      if (isRecord(left[table])) left[table] = { ...left[table], [row]: undefined }
  return left
}

/** The tables whose rows come and go with the lift's data. */
const requirementTables = ['tab2', 'requirements', 'techdoc', 'sedentary', 'fire']

/**
 * Without the requirements that have come or gone with the lift's data: that happens on every page by itself, so it doesn't
 * tell whose save the server holds either.
 */
function withLastingRows(versions: TestDocument[]): TestDocument[] {
  return versions.map((version) => {
    const left = { ...version }
    for (const table of requirementTables) {
      const rows = Object.entries(Object(version[table]))
      const lasting = rows.filter(([row]) => versions.every((one) => row in Object(one[table])))
      left[table] = Object.fromEntries(lasting)
    }
    return left
  })
}

/** Whether the lift's list has a requirement. */
type IsListed = (table: string, row: string) => boolean

/** A document that follows new data of the lift has the rows of its new list. */
const listOf = ({ stored, isOtherLift }: Versions, catalogue: Catalogue): IsListed =>
  isOtherLift
    ? (table, row) => row in Object(stored[table])
    : (table, row) => catalogue.titleOf?.(table, Number(row)) !== undefined

/** Whether a document has dropped a requirement that the lift's list no longer has. */
function isGone([table = '', row]: Place, document: TestDocument, isListed: IsListed): boolean {
  const rows = Object(document[table])
  if (!row || !requirementTables.includes(table) || row in rows || isListed(table, row)) return false
  // Until the list has come, nobody can tell.
  return Object.keys(rows).some((id) => isListed(table, id))
}

/** Nobody takes a mark away by hand: a requirement without one has followed the lift's data. */
const isUnmarked = ([table = '', row]: Place, document: TestDocument) =>
  row !== undefined && requirementTables.includes(table) && [0, null].includes(Object(document[table])[row])

/** All places of some blocks, in groups that change together. */
function groupsIn(
  versions: TestDocument[],
  before: TestDocument,
  blocks: string[],
  catalogue: Catalogue,
  isLasting: (mark: Place) => boolean,
): Place[][] {
  const all = blocks.flatMap((key) => placesIn(versions, [key], keysBelow(key)))
  const moved = movedIn(versions, all, catalogue, isLasting)
  const following = followingIn(versions, before, moved, catalogue)
  const places = all.filter((place) => !following.includes(String(place)))
  const groups = new Map(places.map((place) => [String(place), [place]]))
  for (const bond of bondsIn(versions, places, moved)) {
    const group = [...new Set(bond.flatMap((place) => groups.get(String(place)) ?? []))]
    for (const place of group) groups.set(String(place), group)
  }
  return [...new Set(groups.values())]
}

function placesIn(versions: TestDocument[], place: Place, depth: number): Place[] {
  const contents = versions.map((one) => at(one, place))
  if (!depth || !contents.every(isEmptyOrRecord)) return [place]
  const entries = new Set(contents.flatMap((content) => Object.keys(Object(content))))
  return [...entries].flatMap((entry) => placesIn(versions, [...place, entry], depth - 1))
}

/** A finding or an item that not all versions have, and what it marks. It outlasts its requirement. */
interface Moved {
  place: Place
  marks: Place[]
}

function movedIn(
  versions: TestDocument[],
  places: Place[],
  catalogue: Catalogue,
  isLasting: (mark: Place) => boolean,
): Moved[] {
  return places.flatMap((place) => {
    const entries = place[0] === 'act' && isInList(place) ? versions.map((one) => at(one, place)) : []
    const entry = entries.find(Boolean) as Marking | undefined
    return entry && !entries.every(Boolean)
      ? [{ place, marks: markedBy(entry, catalogue).filter(isLasting) }]
      : []
  })
}

/**
 * The marks that don't keep the findings of two pages apart: both pages have the same one, or each has what follows from
 * its own findings. But if both have replaced the same finding, one of them has to give way.
 */
function followingIn(
  [own, stored, known]: TestDocument[],
  before: TestDocument,
  moved: Moved[],
  catalogue: Catalogue,
): string[] {
  const isReplaced = (mark: Place) =>
    moved.some(
      ({ place, marks }) =>
        !at(own!, place) && !at(stored!, place) && marks.map(String).includes(String(mark)),
    )
  const isByHand = (mark: Place, one: TestDocument, earlier: TestDocument) =>
    !isSame(at(one, mark), at(earlier, mark)) &&
    isSame(findingsAt(one, mark, catalogue), findingsAt(earlier, mark, catalogue))
  const isFollowing = (mark: Place) =>
    followsAt(own!, mark, catalogue) &&
    followsAt(stored!, mark, catalogue) &&
    !isByHand(mark, own!, before) &&
    !isByHand(mark, stored!, known!)
  return moved
    .flatMap(({ marks }) => marks)
    .filter((mark) => !isReplaced(mark) && (isSame(at(own!, mark), at(stored!, mark)) || isFollowing(mark)))
    .map(String)
}

/**
 * What changes together: a finding that not all versions have with what it marks, results of an act of which one excludes
 * the other, and a main parameter that was chosen anew with the table whose marks follow it. A verdict speaks of
 * all findings.
 */
function bondsIn(versions: TestDocument[], places: Place[], moved: Moved[]): Place[][] {
  const ofAct = places.filter(([block]) => block === 'act')
  const findings = moved.map(({ place, marks }) => [place, ...marks])
  const isExcluded = (place: Place) => versions.some((one) => at(one, place) === null)
  const isConcluded = versions.some(({ act }) => verdictOf(act ?? {}) !== undefined)
  const switched = Object.keys(switches).filter((table) => {
    const [choice, ...others] = versions.map(({ main }) => at({ main }, ['main', table]))
    return others.some((other) => !isSame(choice, other))
  })
  return [
    ...(isConcluded ? [[...ofAct, ...findings.flat()]] : findings),
    ofAct.filter((place) => place[1] === 'res' && isExcluded(place)),
    ...switched.map((table) => [['main', table], ...places.filter(([block]) => block === table)]),
  ]
}

const isEmptyOrRecord = (value: unknown) => value === undefined || typeof value === 'object'

/** An empty block may come as null or as a list. */
const isMissing = (value: unknown) => isEmptyOrRecord(value) && !isRecord(value)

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
function isBack(earlier: unknown, stored: unknown, own: unknown, before: unknown): boolean {
  if (isSame(own, before) || isSame(own, earlier) || isSame(stored, earlier)) return true
  if (![own, earlier, stored].every(isEmptyOrRecord)) return false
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

/**
 * A first value that the user has put back is his as well: it stands in place of what he had saved meanwhile. What was
 * never saved, because a table has just completed it, is no such value.
 */
export function notePutBack(own: TestDocument, before: TestDocument, saved: TestDocument): void {
  for (const [key, value] of Object.entries(workIn(saved))) {
    const [mine, earlier] = [own[key], before[key]]
    if (isSame(mine, value) || (isRecord(mine) && isMissing(value))) continue
    const areRecords = isRecord(mine) && isRecord(earlier) && isRecord(value)
    if (isSame(mine, earlier) && (isList(key) || !areRecords)) before[key] = structuredClone(value)
    else if (areRecords) notePutBack(mine as TestDocument, earlier as TestDocument, value as TestDocument)
  }
}

/** Notes what has followed from the lift's data by itself. */
export function noteFollowed(followed: TestDocument, earlier: TestDocument, now: TestDocument): void {
  for (const [key, value] of Object.entries(now)) {
    const before = earlier[key]
    if (isList(key) || isSame(before, value)) continue
    if (isRecord(before) && isRecord(value)) {
      followed[key] ??= {}
      noteFollowed(followed[key] as TestDocument, before as TestDocument, value as TestDocument)
    } else followed[key] = structuredClone(value)
  }
}

/** A document as it would be if that had stood there from the first. */
export const withFollowed = (document: TestDocument, followed: TestDocument): TestDocument => ({
  ...document,
  ...Object.fromEntries(
    Object.entries(followed).map(([key, value]) => {
      const own = document[key]
      const areRecords = isRecord(own) && isRecord(value)
      return [key, areRecords ? withFollowed(own as TestDocument, value as TestDocument) : value]
    }),
  ),
})

/** What has been added to a document unasked stood there from the first, as far as the user is concerned. */
export function noteCompleted(before: TestDocument, lacking: TestDocument, complete: TestDocument): void {
  for (const [key, value] of Object.entries(complete)) {
    const [first, earlier] = [before[key], lacking[key]]
    if (isMissing(earlier) && isMissing(first)) before[key] = structuredClone(value)
    else if (isRecord(first) && isRecord(earlier) && isRecord(value))
      noteCompleted(first as TestDocument, earlier as TestDocument, value as TestDocument)
  }
}
