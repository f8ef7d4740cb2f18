import { Standard } from '../../codes.ts'
import type { ProtocolHeader } from '../record.ts'
import { type AssessmentAct, isLowRisk, itemsOf } from './assessment/act.ts'
import { saysPassed, visualPassed } from './assessment/result-texts.ts'
import { verdictOf } from './assessment/verdict.ts'
import { type Assessed, type Catalogue, type Contradiction, contradictions } from './contradictions.ts'
import { isFilled, type TestDocument } from './document.ts'

type Concluded = Assessed & Pick<ProtocolHeader, 'gost'>

/** Whether something contradicts a statement. */
type Refuting = (found: Contradiction) => boolean

const by =
  (...kinds: Contradiction['by'][]): Refuting =>
  (found) =>
    kinds.includes(found.by)

/** A failure with an entry in the act counts by that entry's risk. */
const anything: Refuting = ({ hasEntry }) => !hasEntry
const electrical = by('insulation', 'loop', 'visual')
const checks = by('check', 'open')

/** What the act says in the lift's favour, each statement by what would contradict it. */
function statementsIn(document: TestDocument, { mname, gost }: Concluded): Refuting[] {
  const recomend = document.act?.recomend
  const res = document.act?.res ?? {}
  const where = (isSaid: unknown, refuting: Refuting) => (isSaid ? [refuting] : [])
  switch (mname) {
    case 'per1':
      return [...where(res[1], anything), ...where(res[gost === Standard.gost33984 ? 2 : 5], electrical)]
    case 'chast1':
      return [
        ...where(recomend?.[2], anything),
        ...where(res[1] && !Object.values(res).includes(false), by('finding', 'mark')),
        ...where(res[3], electrical),
      ]
    // It has no verdict: its act speaks for the lift as long as it lists nothing inadmissible.
    case 'full1':
      return where(itemsOf(document).every(isLowRisk), anything)
  }
  const act: AssessmentAct = document.act ?? {}
  const verdict = verdictOf(act)
  return [
    ...where(verdict === 'conforms' || (verdict !== 'partly' && act.res_extend), anything),
    ...where(verdict === 'partly' || saysPassed(act), checks),
    ...where(act.res_visual === visualPassed, electrical),
  ]
}

/** Why a document has no conclusion. A full inspection needs none: its act lists what speaks against the lift. */
function missingIn(document: TestDocument, { mname }: Concluded): string | undefined {
  if (!Object.values(document).some(isFilled)) return 'Протокол не заполнен'
  const { res, recomend } = document.act ?? {}
  const act: AssessmentAct = document.act ?? {}
  if (mname === 'per1') return isFilled(res) ? undefined : 'В акте нет результатов'
  if (mname === 'chast1')
    return recomend?.[1] || recomend?.[2] ? undefined : 'Не указано, приостановить или продлить эксплуатацию'
  if (mname !== 'full1' && !verdictOf(act) && !act.res_extend) return 'Нет вывода о соответствии лифта'
}

/**
 * What contradicts an act's conclusion and results, or that it has no conclusion. Nothing contradicts a negative one.
 */
export function contradicted(
  document: TestDocument,
  record: Concluded,
  catalogue?: Catalogue,
): Contradiction[] {
  const statements = statementsIn(document, record)
  const found = contradictions(document, record, catalogue).filter((one) =>
    statements.some((refutes) => refutes(one)),
  )
  const missing = missingIn(document, record)
  if (missing) found.unshift({ by: 'missing', text: missing })
  return isExtendedAgainstVerdict(document.act ?? {})
    ? [{ by: 'finding', text: 'Указан срок продления, хотя лифт не соответствует требованиям' }, ...found]
    : found
}

const isExtendedAgainstVerdict = (act: AssessmentAct) => verdictOf(act) === 'fails' && Boolean(act.res_extend)
