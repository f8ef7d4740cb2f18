import type { TestDocument } from '../document.ts'
import { type Entries, listed } from '../entries.ts'
import { Mark, markOf } from '../marks.ts'
import type { Computed, Place } from '../merging.ts'

/** Row number → whether the result is positive; null excludes the row. */
export type Results = Record<string, boolean | null>

/** A violation or a defect. A periodic inspection stores the ids as numbers, a partial one as text. */
export interface Finding {
  text: string
  /** The normative reference. */
  gost: string
  /** The days to fix a defect: digits as typed, or the number 0. */
  fixdays?: string | number
  /** The requirement that it fails; 0 for none. */
  rid: number | string
  /** The hint that it was made from; 0 for the user's own text. */
  val: number | string
}

export interface Note {
  text: string
  /** The hint that it was made from; 0 for the user's own text. */
  val: number
}

export interface Act {
  res?: Results
  /** The recommendations. In a partial inspection `1` suspends the use of the lift and `2` extends it. */
  recomend?: { 1?: boolean; 2?: boolean; txt?: string }
  /** Violations that the lift may not run with; in a partial inspection, all findings. */
  crit?: Entries<Finding>
  /** Defects with days to fix. */
  def?: Entries<Finding>
  /** The date by which the defects of a partial inspection are to be fixed. */
  deftime?: string
}

export const allFindings = ({ act }: TestDocument) => [...listed(act?.crit), ...listed(act?.def)]

export function markRow(document: TestDocument, { rid }: Pick<Finding, 'rid'>, mark: number): void {
  if (Number(rid) > 0) document.tab2 = Object.assign(document.tab2 ?? {}, { [rid]: mark })
}

/**
 * The failed row of a removed or replaced finding conforms again, unless a finding of either list still names it. A mark
 * that has been changed by hand since stays.
 */
export function releaseRow(document: TestDocument, removed: Finding): void {
  const isNamed = allFindings(document).some(({ rid }) => Number(rid) === Number(removed.rid))
  if (!isNamed && markOf(document.tab2 ?? {}, removed.rid) === Mark.fails)
    markRow(document, removed, Mark.conforms)
}

/** The values that follow from the findings: the marks in Table 2 and the visual check, and the act's conclusion. */
export const followingFindings = (
  visualItemOf: (finding: Finding) => number,
  conclusion: Place,
  conclude: (act: Act) => unknown,
): Computed => ({
  from([block, list], value) {
    if (block !== 'act' || (list !== 'crit' && list !== 'def')) return []
    const finding = value as Finding
    const marked = [
      ['tab2', String(finding.rid)],
      ['visualelka', String(visualItemOf(finding))],
    ]
    return list === 'crit' ? [...marked, conclusion] : marked
  },
  renew(document, [table, key]) {
    const { act, visualelka } = document
    const isFailed = (idOf: (finding: Finding) => unknown) =>
      allFindings(document).some((finding) => Number(idOf(finding)) === Number(key))
    if (table === 'act') conclude(act!)
    else if (table === 'tab2')
      markRow(document, { rid: Number(key) }, isFailed(({ rid }) => rid) ? Mark.fails : Mark.conforms)
    else if (visualelka && Number(key)) visualelka[key!] = !isFailed(visualItemOf)
  },
})
