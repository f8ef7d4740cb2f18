import { byContent, isBranch, isInList, isSame } from './by-content.ts'
import { isFilled, isRecord, type TestDocument } from './document.ts'
import { type Entries, listed, withEntry, without } from './entries.ts'

/** The path of keys to a value. An entry of a list has its content as its key. */
export type Place = string[]

/** Values that a table stores although they are computed from others. */
export interface Computed {
  /** The places that are computed from a value. */
  from(place: Place, value: unknown): Place[]
  /** Computes a place again, as after an entry of the user. */
  renew(document: TestDocument, place: Place): unknown
}

/** What merging has to know about a table. */
export interface MergedTable {
  key: string
  /** What its rows depend on. Where that differs, the table merges as a whole, with the main parameter of its key. */
  layout?(document: TestDocument): unknown
  computed?: Computed
  /** The names of a row and of a code, to show to the user. */
  rowName?(row: string): string | undefined
  codeName?(code: number, row: string, field: string): string | undefined
}

interface MergeOptions {
  /** The last common state: a page that still has a value from there hasn't changed it. */
  base: TestDocument
  /** The default values that tables write by themselves. */
  defaults: TestDocument
  /** This page's recent changes, which another page may have overwritten without having seen them. */
  latest?: Difference[]
  tables: MergedTable[]
  /** Whether this page's value wins where both have changed it; undefined until the user has decided. */
  keepsOwn?(conflict: Difference): boolean | undefined
}

/** A value that two documents hold differently. */
export interface Difference {
  place: Place
  own: unknown
  theirs: unknown
}

interface Change extends Difference {
  /** Which page has changed it since the last common state. */
  isOwn: boolean
  isTheirs: boolean
  /** The whole table, where that merges as one value. */
  whole?: Difference
}

/**
 * Takes over what another page has changed, value by value. Returns the conflicts, which are values that both pages have
 * changed; while there are any that the user has not decided on, nothing is taken over.
 */
export function merge(own: TestDocument, theirs: TestDocument, options: MergeOptions): Difference[] {
  const { tables, keepsOwn = () => undefined } = options
  const changes = changesIn(own, theirs, options)
  const fromTheirs = following(tables, changes, 'isTheirs')
  const ofBoth = new Map([...following(tables, changes, 'isOwn')].filter(([place]) => fromTheirs.has(place)))

  const conflicts = changes.filter(({ isOwn, isTheirs }) => isOwn && isTheirs)
  const computed = conflicts.filter(({ place }) => ofBoth.has(String(place)))
  const asked = conflicts.filter((one) => !computed.includes(one)).map((one) => one.whole ?? one)
  const undecided = [...new Set(asked)].filter((one) => keepsOwn(one) === undefined)
  if (undecided.length) return undecided

  for (const one of changes) {
    if (computed.includes(one)) put(own, one.place, undefined)
    else if (one.isTheirs && !(one.isOwn && keepsOwn(one.whole ?? one))) take(own, theirs, one)
  }
  for (const renew of ofBoth.values()) renew(own)
  return []
}

/** The differences between the two documents, and who has made them. */
function changesIn(
  own: TestDocument,
  theirs: TestDocument,
  { base, defaults, latest = [], tables }: MergeOptions,
): Change[] {
  const here = byContent(own)
  const there = { ...here, ...filledIn(byContent(theirs)) }
  const before = byContent(base)
  const isChange = (place: Place, value: unknown) => {
    const earlier = at(before, place)
    return !isSame(earlier, value) && !(earlier === undefined && isSame(at(defaults, place), value))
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
  // A row that one page has removed, because the lift's data have changed, stays removed.
  for (const one of changes.filter(({ isOwn, isTheirs, whole }) => isOwn && isTheirs && !whole)) {
    if (one.own === undefined) one.isTheirs = false
    if (one.theirs === undefined) one.isOwn = false
  }
  return changes
}

/** Nobody empties a whole table: one that is empty on the server has not been saved yet. */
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

/** The changes of a document since an earlier state. */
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

/** How to compute the values that follow from one page's changes, by their places. */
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

/** Changes blocks in place, so that whoever has a reference to one sees its new content. */
function put(holder: Record<string, unknown>, [key = '', ...rest]: Place, value: unknown): void {
  if (rest.length) {
    const inner = isRecord(holder[key]) ? holder[key] : {}
    if (inner !== holder[key]) holder[key] = inner
    put(inner as Record<string, unknown>, rest, value)
  } else if (value === undefined) delete holder[key]
  else holder[key] = value
}

/** Remembers the values that were written where a document had none. */
export function noteDefaults(defaults: TestDocument, before: TestDocument, now: TestDocument): void {
  for (const [key, value] of Object.entries(now)) {
    const earlier = before[key]
    if (isRecord(earlier) && isRecord(value)) {
      defaults[key] ??= {}
      noteDefaults(defaults[key] as TestDocument, earlier as TestDocument, value as TestDocument)
    } else if (isSame(earlier, undefined)) defaults[key] = structuredClone(value)
  }
}
