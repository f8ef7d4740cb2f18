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
  const found = () => contradictions(document, record, catalogue).map(({ text }) => text)
  const before = found()
  edit()
  if (found().some((text) => !before.includes(text))) withdrawConformity(document)
}

/** The lift is no longer said to conform, and its use is not extended. */
export function withdrawConformity(document: TestDocument): void {
  const act = actOf(document)
  if (verdictOf(act) !== 'conforms') return
  delete act.res_assessment
  delete act.res_extend
}
