import { type Assessed, type Catalogue, contradictions } from '../contradictions.ts'
import type { TestDocument } from '../document.ts'
import { type AssessmentAct, actOf } from './act.ts'

export type Verdict = 'conforms' | 'partly' | 'fails'

/** Nothing before the first analysis. */
export function verdictOf({ res_assessment }: AssessmentAct): Verdict | undefined {
  if (res_assessment === undefined || res_assessment === null) return
  if (Number(res_assessment) > 99) return 'conforms'
  return Number(res_assessment) > 0 ? 'partly' : 'fails'
}

/** Makes a change. "Conforms" does not outlive what that newly brings against the lift. */
export function reviewAfter(
  edit: () => unknown,
  document: TestDocument,
  record: Assessed,
  catalogue?: Catalogue,
): void {
  const before = structuredClone(document)
  edit()
  reviewSince(before, document, record, catalogue)
}

/** The same after a change of the document for which the verdict was given. */
export function reviewSince(
  before: TestDocument,
  document: TestDocument,
  record: Assessed,
  catalogue?: Catalogue,
): void {
  const [known, found] = [before, document].map((one) =>
    contradictions(one, record, catalogue).map(({ text }) => text),
  )
  if (found!.some((text) => !known!.includes(text))) withdrawConformity(document)
}

/** The lift is no longer said to conform, and its use is not extended. */
export function withdrawConformity(document: TestDocument): void {
  const act = actOf(document)
  if (verdictOf(act) !== 'conforms') return
  delete act.res_assessment
  delete act.res_extend
}
