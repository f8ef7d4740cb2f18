import { byContent, isBranch, isInList, isSame } from './by-content.ts'
import { isFilled, isRecord, type TestDocument } from './document.ts'
import { type Entries, listed, withEntry, without } from './entries.ts'

/** The keys that lead to a value. An entry of a list stands under what it says. */
export type Place = string[]

/** What a table stores although it follows from other values. */
export interface Computed {
  /** What follows from a value. */
  from(place: Place, value: unknown): Place[]
  /** Works it out anew, as after an entry of the user. */
  renew(document: TestDocument, place: Place): unknown
}

/** What a table says about its block, whoever has filled it. */
export interface MergedTable {
  key: string
  /** What its rows depend on. Where that differs the table is one value, with the main parameter of the same key. */
  layout?(document: TestDocument): unknown
  computed?: Computed
  /** What people call one of its rows, and what a code in it means. */
  rowName?(row: string): string | undefined
  codeName?(code: number, row: string, field: string): string | undefined
}

interface Circumstances {
  /** What both pages have started from: whoever still holds a value as it stands there hasn't changed it. */
  known: TestDocument
  /** What the tables write where nothing stands. */
  fresh: TestDocument
  /** What this page has changed lately. Another one may have put that back without having seen it. */
  latest?: Difference[]
  tables: MergedTable[]
  /** Of a value that both pages have changed; nothing while nobody has decided. */
  keepsOwn?(dispute: Difference): boolean | undefined
}

/** A value that two documents hold differently. */
export interface Difference {
  place: Place
  own: unknown
  theirs: unknown
}

interface Change extends Difference {
  /** Who has changed it since both pages started from the same. */
  isOwn: boolean
  isTheirs: boolean
  /** The whole table, where that is one value. */
  whole?: Difference
}

/**
 * Brings what another page has changed into the own document, value by value. What both have changed is given back, and
 * then nothing is brought in until somebody has decided.
 */
export function merge(own: TestDocument, theirs: TestDocument, circumstances: Circumstances): Difference[] {
  const { tables, keepsOwn = () => undefined } = circumstances
  const changes = changesIn(own, theirs, circumstances)
  const fromTheirs = following(tables, changes, 'isTheirs')
  const ofBoth = new Map([...following(tables, changes, 'isOwn')].filter(([place]) => fromTheirs.has(place)))

  const disputed = changes.filter(({ isOwn, isTheirs }) => isOwn && isTheirs)
  const computed = disputed.filter(({ place }) => ofBoth.has(String(place)))
  const asked = disputed.filter((one) => !computed.includes(one)).map((one) => one.whole ?? one)
  const undecided = [...new Set(asked)].filter((one) => keepsOwn(one) === undefined)
  if (undecided.length) return undecided

  for (const one of changes) {
    if (computed.includes(one)) put(own, one.place, undefined)
    else if (one.isTheirs && !(one.isOwn && keepsOwn(one.whole ?? one))) take(own, theirs, one)
  }
  for (const renew of ofBoth.values()) renew(own)
  return []
}

/** What the documents hold differently, and who has changed it. */
function changesIn(
  own: TestDocument,
  theirs: TestDocument,
  { known, fresh, latest = [], tables }: Circumstances,
): Change[] {
  const here = byContent(own)
  const there = { ...here, ...filledIn(byContent(theirs)) }
  const before = byContent(known)
  const isChange = (place: Place, value: unknown) => {
    const earlier = at(before, place)
    return !isSame(earlier, value) && !(earlier === undefined && isSame(at(fresh, place), value))
  }
  const isPutBack = ({ place, theirs }: Difference) =>
    latest.some(
      (one) => String(one.place) === String(place) && (isSame(one.theirs, theirs) || isSame(one.own, theirs)),
    )
  const changes = differencesIn(here, there).map(
    (one): Change => ({
      ...one,
      isOwn: isChange(one.place, one.own),
      isTheirs: isChange(one.place, one.theirs) && !isPutBack(one),
    }),
  )
  for (const { key, layout = () => undefined } of tables) {
    const whole = { place: [key], own: layout(here), theirs: layout(there) }
    if (!isSame(whole.own, whole.theirs)) unite(changes.filter(isAbout(key)), whole)
  }
  // Rows go with the lift's data, whatever has been made of them on a page that didn't know yet.
  for (const one of changes.filter(({ isOwn, isTheirs, whole }) => isOwn && isTheirs && !whole)) {
    if (one.own === undefined) one.isTheirs = false
    if (one.theirs === undefined) one.isOwn = false
  }
  return changes
}

/** Nobody empties a whole table: one that the server lacks is still to be saved. */
const filledIn = (document: TestDocument): TestDocument =>
  Object.fromEntries(
    Object.entries(document).filter(([key, block]) => isInList([key]) || !isSame(block, undefined)),
  )

function differencesIn(own: unknown, theirs: unknown, place: Place = []): Difference[] {
  if (isSame(own, theirs)) return []
  if (!isBranch(own) || !isBranch(theirs)) return [{ place, own, theirs }]
  return Object.keys({ ...own, ...theirs }).flatMap((key) =>
    differencesIn(own[key], theirs[key], [...place, key]),
  )
}

/** What has been changed in a document since it held something else. */
export const changesSince = (before: TestDocument, document: TestDocument): Difference[] =>
  structuredClone(differencesIn(byContent(document), byContent(before)))

const isAbout =
  (table: string) =>
  ({ place: [block, key] }: Change) =>
    block === table || (block === 'main' && key === table)

function unite(changes: Change[], whole: Difference): void {
  const isOwn = changes.some((one) => one.isOwn)
  const isTheirs = changes.some((one) => one.isTheirs)
  for (const one of changes) Object.assign(one, { isOwn, isTheirs, whole })
}

/** By its place, how to work out anew what follows from the changes of one page. */
function following(tables: MergedTable[], changes: Change[], by: 'isOwn' | 'isTheirs') {
  const all = new Map<string, (document: TestDocument) => unknown>()
  for (const { computed } of tables)
    for (const { place, own, theirs } of changes.filter((one) => one[by]))
      for (const one of computed?.from(place, own ?? theirs) ?? [])
        all.set(String(one), (document) => computed?.renew(document, one))
  return all
}

function take(document: TestDocument, from: TestDocument, { place, own, theirs }: Difference): void {
  const [list, now] = [place.slice(0, -1), structuredClone(theirs)]
  const [entries, others] = [document, from].map((one) => at(one, list) as Entries<unknown> | undefined)
  if (!isInList(place)) put(document, place, now)
  else {
    const joined = own ? without(entries, (entry) => entry === own) : withEntry(entries, now)
    put(document, list, Array.isArray([others, entries].find(isFilled)) ? listed(joined) : joined)
  }
}

const at = (document: TestDocument, place: Place): unknown =>
  place.reduce<unknown>((block, key) => Object(block)[key], document)

/** Whoever holds a block goes on with its new content. */
function put(holder: Record<string, unknown>, [key = '', ...rest]: Place, value: unknown): void {
  if (rest.length) {
    const inner = isRecord(holder[key]) ? holder[key] : {}
    if (inner !== holder[key]) holder[key] = inner
    put(inner as Record<string, unknown>, rest, value)
  } else if (value === undefined) delete holder[key]
  else holder[key] = value
}

/** Notes what has been written where a document had nothing. */
export function noteFresh(fresh: TestDocument, before: TestDocument, now: TestDocument): void {
  for (const [key, value] of Object.entries(now)) {
    const earlier = before[key]
    if (isRecord(earlier) && isRecord(value)) {
      fresh[key] ??= {}
      noteFresh(fresh[key] as TestDocument, earlier as TestDocument, value as TestDocument)
    } else if (isSame(earlier, undefined)) fresh[key] = structuredClone(value)
  }
}
