import { suspendWithFindings } from './act/partial.ts'
import { failWithViolations } from './act/periodic.ts'
import { actOf } from './assessment/act.ts'
import { followVisualCheck, resultText, type TestedLift, uneditedResults } from './assessment/result-texts.ts'
import { reviewSince } from './assessment/verdict.ts'
import { at, byContent, isInList, type Place } from './by-content.ts'
import { isSame } from './changes.ts'
import type { Catalogue } from './contradictions.ts'
import { isFilled, isRecord, type TestDocument } from './document.ts'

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
  takePlaces(
    own,
    stored,
    places.filter((place) => !isInList(place)),
  )
  takeLists(own, stored, places.filter(isInList))
  const [here, there] = [byContent(own), byContent(stored)]
  if (!places.length || isSame(here, there)) return
  const conclusionOf = ({ act }: TestDocument) => [act?.crit, act?.res, act?.recomend?.[1]]
  if (places.some(isInList) && !isSame(conclusionOf(here), conclusionOf(there))) concludeFindings(own, lift)
  for (const key of uneditedResults(own)) actOf(own)[key] = resultText(key, own, lift)
  followVisualCheck(own)
  reviewSince(concluded, own, lift, catalogue)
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

/** A page that lacked a finding may have concluded that there is none. */
function concludeFindings(document: TestDocument, { mname }: TestedLift): void {
  if (mname === 'chast1') suspendWithFindings(document)
  if (mname === 'per1') failWithViolations(document)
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
