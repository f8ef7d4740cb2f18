import { Standard } from '../../../codes.ts'
import type { ProtocolHeader } from '../../record.ts'
import type { Assessed } from '../contradictions.ts'
import type { TestDocument } from '../document.ts'
import { isHydraulic } from '../requirements.ts'
import { type AssessmentAct, actOf, itemsOf } from './act.ts'
import { checksOf, checkTables, isApplicable, itemOf, Outcome, outcomeOf } from './checks.ts'
import { reviewAfter } from './verdict.ts'

export type TestedLift = Assessed & Pick<ProtocolHeader, 'gost' | 'maindrive'>

const incomplete = 'Проверки выполнены не полностью.'

const bullet = '\n\t— '

export const visualPassed =
  'Результаты испытания изоляции электрических цепей и электрооборудования, визуального контроля и измерительного контроля заземления (зануления) оборудования лифта положительные.'

function testClauses(lift: TestedLift): string {
  return lift.gost === Standard.gost33984
    ? `ГОСТ 34583 – 2019, ${isHydraulic(lift) ? 'Е.3.1.3 (приложение Е)' : 'Е.3.1.1, Е.3.1.2 (приложение Е)'}`
    : `ГОСТ Р 53783 – 2010, ${isHydraulic(lift) ? 'В.3.1.3 (приложение В)' : 'В.3.1.1, В.3.1.2 (приложение В)'}`
}

const deviceClauses = ({ gost }: TestedLift) =>
  gost === Standard.gost33984
    ? 'ГОСТ 34583 – 2019, Е.4.1.1 - Е.4.1.3 (приложение Е)'
    : 'ГОСТ Р 53783 – 2010, В.4.1.1 - В.4.1.3 (приложение В)'

const wordings = {
  res_ub: {
    start: (lift: TestedLift) =>
      `В результате испытаний лифта, проведенных по ${testClauses(lift)} установлено, что лифт испытания `,
    passed: 'выдержал.',
    claim: /(?<!не\s*)выдержал/i,
    failed: 'НЕ выдержал: ',
  },
  res_isp: {
    start: (lift: TestedLift) =>
      `В результате проверки функционирования устройств безопасности лифта по ${deviceClauses(lift)} выявлено, что устройства безопасности лифта `,
    passed: 'функционируют в соответствии с установленными требованиями.',
    claim: /(?<!не\s*)функционируют/i,
    failed: 'НЕ функционируют в соответствии с установленными требованиями: ',
  },
}

export type ResultKey = keyof typeof wordings

const resultKeys: ResultKey[] = ['res_ub', 'res_isp']

const denial =
  /не\s*(выдерж|прош|пройд|функционир|работа|соответств|удовлетвор|исправ|полностью)|отрицательн/i

/** Whether a result says that the lift has passed, be it generated or typed. Own words do unless they deny it. */
export const saysPassed = (act: AssessmentAct): boolean =>
  resultKeys.some((key) => {
    const text = act[key]?.trim()
    return Boolean(text) && (wordings[key].claim.test(text!) || !denial.test(text!))
  })

/** How both tables of checks stand. A lift with no applicable check has not been tested. */
function testsOf(document: TestDocument) {
  const checks = checkTables
    .flatMap((tab) => checksOf(tab))
    .filter(({ tab, row }) => isApplicable(document, tab, row))
  const isComplete = checks.length > 0 && checks.every((check) => outcomeOf(document, check) !== Outcome.none)
  // Marks that were copied without their act have no items.
  const unlisted = checks.filter(
    (check) => outcomeOf(document, check) > Outcome.passed && !itemOf(document, check),
  )
  const failures = [
    ...itemsOf(document).flatMap(({ tab, text }) => (checkTables.some((one) => one === tab) ? text : [])),
    ...unlisted.map((check) => check.outcomes[outcomeOf(document, check) - 1]),
  ]
  return { isComplete, failures }
}

export function resultText(key: ResultKey, document: TestDocument, lift: TestedLift): string {
  const { start, passed, failed } = wordings[key]
  const { isComplete, failures } = testsOf(document)
  if (!failures.length) return isComplete ? start(lift) + passed : incomplete
  const list = failures.map((text) => bullet + text).join(';')
  return `${start(lift)}${failed}${list}.${isComplete ? '' : `\n${incomplete}`}`
}

/** Makes a change in the tables of checks. The results follow, and the verdict does not outlive a failure. */
export function changeChecks(document: TestDocument, lift: TestedLift, edit: () => unknown): void {
  followResults(document, lift, () => reviewAfter(edit, document, lift))
}

/** Makes a change that the results follow, except where somebody has written his own. */
export function followResults(document: TestDocument, lift: TestedLift, edit: () => unknown): void {
  const written = writtenResults(document, lift)
  edit()
  rebuildResults(document, lift, written)
}

/** A full inspection's act doesn't show the results, so nobody can have written them. */
export function writtenResults(document: TestDocument, { mname }: TestedLift): ResultKey[] {
  const act: AssessmentAct = document.act ?? {}
  const unedited = uneditedResults(document)
  return resultKeys.filter((key) => mname !== 'full1' && act[key] && !unedited.includes(key))
}

export function rebuildResults(document: TestDocument, lift: TestedLift, but: ResultKey[] = []): void {
  for (const key of resultKeys) if (!but.includes(key)) actOf(document)[key] = resultText(key, document, lift)
}

export function completeResults(document: TestDocument, lift: TestedLift): void {
  for (const key of resultKeys) actOf(document)[key] ||= resultText(key, document, lift)
}

const everyLift: TestedLift[] = [Standard.gost53780, Standard.gost33984].flatMap((gost) =>
  [0, 1].map((maindrive) => ({ gost, maindrive })),
)

/** The results whose texts nobody has edited. Older ones list the failures of one table only, so each line is looked up. */
export function uneditedResults(document: TestDocument): ResultKey[] {
  const act: AssessmentAct = document.act ?? {}
  const outcomes = checkTables.flatMap((tab) => checksOf(tab)).flatMap((check) => check.outcomes)
  const failures = [...outcomes, ...itemsOf(document).map(({ text }) => text)]
  return resultKeys.filter((key) => {
    const { start, passed, failed } = wordings[key]
    const [beginning, ...lines] = (act[key] ?? '').replace(`.\n${incomplete}`, '.').split(bullet)
    const isListed = lines.length > 0 && lines.every((line) => failures.includes(line.slice(0, -1)))
    const generated = everyLift.map((lift) => start(lift) + (isListed ? failed : passed))
    return [incomplete, ...generated].includes(beginning!) && (isListed || !lines.length)
  })
}

/** Builds those texts anew that nobody has edited, after a change that nobody has made in the tables themselves. */
export function refreshResults(document: TestDocument, lift: TestedLift, edit = () => {}): void {
  const unedited = uneditedResults(document)
  edit()
  for (const key of unedited) actOf(document)[key] = resultText(key, document, lift)
}

/** The tables that the result of the visual check speaks of. */
const electrical = ['visualelka', 'caeit', 'grounding', 'overcurrent']

const isVisualUnedited = ({ res_visual }: AssessmentAct) => res_visual === '' || res_visual === visualPassed

/** What people have entered: the document without the texts that its act has concluded from the tables. */
export function withoutConcluded(document: TestDocument): TestDocument {
  if (!document.act) return document
  const work = { ...document, act: { ...document.act } }
  const act = actOf(work)
  for (const key of uneditedResults(document)) delete act[key]
  if (isVisualUnedited(act)) delete act.res_visual
  return work
}

/** In an act that has a result of the visual check, that follows the ticks and the items. A typed text stays. */
export function followVisualCheck(document: TestDocument): void {
  const act: AssessmentAct | undefined = document.act
  if (!act || !isVisualUnedited(act)) return
  const isTicked = [1, 2, 3, 4, 5, 6].every((item) => document.visualelka?.[item])
  const hasItems = itemsOf(document).some(({ tab }) => electrical.includes(tab))
  act.res_visual = isTicked && !hasItems ? visualPassed : ''
}
