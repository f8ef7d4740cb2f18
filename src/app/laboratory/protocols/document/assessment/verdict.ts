/*
 * Grades the assessment figure, which may be numeric text: 100 conforms, 55 is partly and 0 fails.
 */
import type { AssessmentAct } from './act.ts'

type Verdict = 'conforms' | 'partly' | 'fails'

/** Nothing before the first analysis. */
export function verdictOf({ res_assessment }: AssessmentAct): Verdict | undefined {
  if (res_assessment === undefined || res_assessment === null) return
  if (Number(res_assessment) > 99) return 'conforms'
  return Number(res_assessment) > 0 ? 'partly' : 'fails'
}
