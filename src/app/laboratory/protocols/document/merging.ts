import { concludeFromFindings, conclusionOf, followsFindings } from './act/concluded.ts'
import { checkTables } from './assessment/checks.ts'
import { genRes, type TestedLift } from './assessment/result-texts.ts'
import { at, byContent, isInList, type Place } from './by-content.ts'
import { isSame } from './changes.ts'
import { type Catalogue, noCatalogue } from './contradictions.ts'
import { isFilled, isRecord, type TestDocument } from './document.ts'
import { followingAt, followsAt, type Marking, markedBy } from './marked.ts'

/**
 * Brings in what another page has saved. The tables may then come from both pages, and what the act has concluded from
 * those of one is concluded anew. Gives the rows and visual items that now follow the findings of both.
 */
export function merge(
  own: TestDocument,
  stored: TestDocument,
  places: Place[],
  lift: TestedLift,
  catalogue = noCatalogue,
): Place[] {
  if (!places.length) return []
  const before = structuredClone(own)
  takePlaces(
    own,
    stored,
    places.filter((place) => !isInList(place)),
  )
  takeLists(own, stored, places.filter(isInList))
  const marked = markFindings(own, [before, stored], places.filter(isInList), catalogue)
  if (isSame(byContent(own), byContent(stored))) return marked
  if (isInspection(lift)) concludeFindings(own, [before, stored])
  else
    for (const table of checkTables)
      if (places.some((place) => place[0] === table || isInList(place))) genRes(own, table, lift)
  return marked
}

/** The entries of lists. They stand as on the server, and after them those that only this page has. */
function takeLists(own: TestDocument, stored: TestDocument, places: Place[]): void {
  const [here, there] = [byContent(own), byContent(stored)]
  takePlaces(here, there, places)
  for (const name of new Set(places.map((place) => place.slice(0, -1).join(' ')))) {
    const list = name.split(' ')
    const entries = Object(at(here, list))
    const order = Object.keys({ ...Object(at(there, list)), ...entries }).filter((key) => key in entries)
    const isArray = Array.isArray([stored, own].map((one) => at(one, list)).find(isFilled))
    const numbered = order.map((key, place) => [isArray ? place : place + 1, entries[key]])
    takeEntry(own, list, isArray ? numbered.map(([, entry]) => entry) : Object.fromEntries(numbered))
  }
}

/** A row or a visual item that followed the findings of either page follows those of both. */
function markFindings(
  document: TestDocument,
  versions: TestDocument[],
  places: Place[],
  catalogue: Catalogue,
): Place[] {
  const compared = versions.map(byContent)
  const moved = places.flatMap((place) => compared.map((one) => at(one, place)).find(Boolean) ?? [])
  const marks = moved
    .flatMap((one) => markedBy(one as Marking, catalogue))
    .filter(
      (mark) => at(document, mark) !== undefined && versions.every((one) => followsAt(one, mark, catalogue)),
    )
  for (const mark of marks) takeEntry(document, mark, followingAt(document, mark, catalogue))
  return marks
}

const isInspection = ({ mname }: TestedLift) => mname === 'per1' || mname === 'chast1'

/** What somebody has decided himself stands only if he knew all findings that the act has now. */
function concludeFindings(document: TestDocument, versions: TestDocument[]): void {
  const findingsOf = (one: TestDocument) => Object.keys(Object(byContent(one).act?.crit))
  const findings = findingsOf(document)
  const isDecided = versions.some((one) => {
    const known = findingsOf(one)
    return (
      isSame(conclusionOf(one), conclusionOf(document)) &&
      findings.every((finding) => known.includes(finding))
    )
  })
  if (!isDecided || versions.every(followsFindings)) concludeFromFindings(document)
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
