import { allFindings, type Finding } from './act/act.ts'
import type { ActItem } from './assessment/act.ts'
import { at, type Place } from './by-content.ts'
import type { Catalogue, Linked } from './contradictions.ts'
import type { TestDocument } from './document.ts'
import { Mark } from './marks.ts'

/**
 * The tables whose entries don't depend on each other, and so are merged one by one. The others change as a whole, like
 * the phase-zero loop, which has one layout.
 */
const mergedByEntry =
  'zmt tab2 techdoc requirements sedentary fire metal safety elv visualelka devcheck caeit grounding testLift pribors main tlx'.split(
    ' ',
  )

/** How many keys lead to what is merged: in the technical record these are what was measured, and at which stop. */
export const keysBelow = (table: string) =>
  ['techrec', 'act'].includes(table) ? 2 : Number(mergedByEntry.includes(table))

/** A finding of an inspection names its row by `rid`, an item of an assessment by `tab` and `tv`. */
export type Marking = Linked & Partial<Pick<Finding, 'rid'> & Pick<ActItem, 'tab' | 'tv'>>

/** The row and the visual item that a finding fails. */
export const markedBy = (one: Marking, catalogue: Catalogue): Place[] => [
  one.tab && !keysBelow(one.tab) ? [one.tab] : [one.tab ?? 'tab2', String(one.tv ?? one.rid)],
  ['visualelka', String(catalogue.visualItemOf(one))],
]

/** The findings of an inspection that fail a row or a visual item. */
export const findingsAt = (document: TestDocument, mark: Place, catalogue: Catalogue) =>
  allFindings(document).filter((one) =>
    markedBy(one, catalogue).some((place) => String(place) === String(mark)),
  )

/** What the findings make of a row or a visual item: without any it conforms. */
export function followingAt(document: TestDocument, mark: Place, catalogue: Catalogue): unknown {
  const isFailed = findingsAt(document, mark, catalogue).length > 0
  if (mark[0] === 'visualelka') return !isFailed
  return isFailed ? Mark.fails : Mark.conforms
}

export const followsAt = (document: TestDocument, mark: Place, catalogue: Catalogue) =>
  String(at(document, mark)) === String(followingAt(document, mark, catalogue))
