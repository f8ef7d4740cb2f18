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
  const { known, fresh, latest = [], tables, keepsOwn = () => undefined } = circumstances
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
  const differences = differencesIn(here, there).map(
    (one): Change => ({
      ...one,
      isOwn: isChange(one.place, one.own),
      isTheirs: isChange(one.place, one.theirs) && !isPutBack(one),
    }),
  )
  for (const { key, layout = () => undefined } of tables) {
    const whole = { place: [key], own: layout(here), theirs: layout(there) }
    if (!isSame(whole.own, whole.theirs)) unite(differences.filter(isAbout(key)), whole)
  }

  const fromTheirs = following(tables, differences, 'isTheirs')
  const ofBoth = new Map(
    [...following(tables, differences, 'isOwn')].filter(([place]) => fromTheirs.has(place)),
  )
  const disputed = differences.filter(({ isOwn, isTheirs, ...one }) => isOwn && isTheirs && !isGone(one))
  const isComputed = ({ place }: Difference) => ofBoth.has(String(place))
  const asked = new Set(disputed.flatMap((one) => (isComputed(one) ? [] : (one.whole ?? one))))
  const undecided = [...asked].filter((one) => keepsOwn(one) === undefined)
  if (undecided.length) return undecided

  for (const one of differences) {
    const isDisputed = disputed.includes(one)
    const isOwnKept = isDisputed ? keepsOwn(one.whole ?? one) : one.isOwn && one.own === undefined
    if (isDisputed && isComputed(one)) put(own, one.place, undefined)
    else if (one.isTheirs && !isOwnKept) take(own, theirs, one)
  }
  for (const renew of ofBoth.values()) renew(own)
  return []
}

/** Rows go with the lift's data, whatever somebody has made of them on a page that didn't know yet. */
const isGone = ({ own, theirs, whole }: Pick<Change, 'own' | 'theirs' | 'whole'>) =>
  !whole && (own === undefined || theirs === undefined)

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

function unite(differences: Change[], whole: Difference): void {
  const isOwn = differences.some((one) => one.isOwn)
  const isTheirs = differences.some((one) => one.isTheirs)
  for (const one of differences) Object.assign(one, { isOwn, isTheirs, whole })
}

/** By its place, how to work out anew what follows from the changes of one page. */
function following(tables: MergedTable[], differences: Change[], by: 'isOwn' | 'isTheirs') {
  const all = new Map<string, (document: TestDocument) => unknown>()
  for (const { computed } of tables)
    for (const { place, own, theirs } of differences.filter((one) => one[by]))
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
