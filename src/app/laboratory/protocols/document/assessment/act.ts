import type { Results } from '../act/act.ts'
import { isRecord, type TestDocument } from '../document.ts'
import { type Entries, listed } from '../entries.ts'

export const Risk = { critical: 1, low: 2 } as const

/** A non-conformity that a full inspection or an examination has found. */
export interface ActItem {
  /** The hint that it was made from, 0 for the user's own text; the outcome of a failed check. */
  val: number
  /** The key of its table. */
  tab: string
  /** The running number of its row; the number of a failed check, as text. */
  tn: number | string | null
  /** The id of its row; 0 for none. */
  tv: number
  /** The risk; 9 for a failed check of an examination. */
  crit: number
  /** The days to fix. */
  days: number
  /** The normative document of its table. */
  nd?: number
  text: string
  /** The normative reference. */
  gost?: string
  /** The kind of a defect of the metal structure. */
  tp?: number
  /** `tIsp` on an item that a failed check has raised. */
  mod?: string
}

/** The act of a full inspection, or the conclusion of an examination. */
export interface AssessmentAct {
  items?: Entries<ActItem>
  res?: Results
  /** Only ever created; the recommendations are `recomend`. */
  recommend?: string
  /** A text here, a record in the other kinds. */
  recomend?: unknown
  /** The results of the safety devices' checks, of the lift's tests and of the visual check. */
  res_ub?: string
  res_isp?: string
  res_visual?: string
  /** The verdict: above 99 the lift conforms, above 0 it does so in part. */
  res_assessment?: number
  /** The month until which the lift may be used. */
  res_extend?: string
  /** The necessary measures, and further recommendations. */
  res_events?: string
  res_dop?: string
  /** The number and the date of the conclusion. */
  NumAct?: string
  DateAct?: string
}

export const isLowRisk = ({ crit }: ActItem) => Number(crit) === Risk.low

/** The document's act; created where it is missing. */
export function actOf(document: TestDocument): AssessmentAct {
  if (!isRecord(document.act)) document.act = {}
  return document.act
}

/** Fills in whatever a new or an older act lacks. */
export function completeAct(act: AssessmentAct): void {
  act.res ??= { 1: true, 2: true, 3: true, 4: true, 5: true, 6: true }
  act.recommend ??= ''
  act.items ??= []
}

export function itemsOf(document: TestDocument): ActItem[] {
  const act: AssessmentAct | undefined = document.act
  return listed(act?.items)
}

/** The rows of a table that items of the act name. */
export const namedRows = (document: TestDocument, table: string): number[] =>
  itemsOf(document).flatMap(({ tab, tv }) => (tab === table ? Number(tv) : []))

/** Replaces an item. Without an old one the new one is added, without a new one the old one is removed. */
export function swapItem(document: TestDocument, old: ActItem | undefined, item: ActItem | undefined): void {
  if (!old && !item) return
  const items = itemsOf(document)
  const isStored = old && items.includes(old)
  actOf(document).items = listed(
    isStored ? items.map((one) => (one === old ? (item ?? null) : one)) : [...items, item ?? null],
  )
}
