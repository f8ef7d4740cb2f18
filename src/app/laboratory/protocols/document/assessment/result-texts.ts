import { Standard } from '../../../codes.ts'
import type { ProtocolHeader } from '../../record.ts'
import type { Assessed } from '../contradictions.ts'
import type { TestDocument } from '../document.ts'
import { isHydraulic } from '../requirements.ts'
import { visualItems } from '../visual-check.ts'
import { type ActItem, type AssessmentAct, actOf, itemsOf } from './act.ts'
import type { CheckTable } from './check-texts.ts'
import { applicableChecks, checkTables, isTestable, Outcome, outcomeOf } from './checks.ts'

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

/** The result of each table of checks, with the key that it has in the act. */
const results = {
  safety: {
    key: 'res_ub',
    start: (lift: TestedLift) =>
      `В результате испытаний лифта, проведенных по ${testClauses(lift)} установлено, что лифт испытания `,
    passed: 'выдержал.',
    failed: 'НЕ выдержал: ',
  },
  elv: {
    key: 'res_isp',
    start: (lift: TestedLift) =>
      `В результате проверки функционирования устройств безопасности лифта по ${deviceClauses(lift)} выявлено, что устройства безопасности лифта `,
    passed: 'функционируют в соответствии с установленными требованиями.',
    failed: 'НЕ функционируют в соответствии с установленными требованиями: ',
  },
} as const

export const resultOf = (table: CheckTable) => results[table].key

/** The items of a table. */
const getLi = (document: TestDocument, table: string): ActItem[] =>
  itemsOf(document).filter(({ tab }) => tab === table)

const hasPassed = (document: TestDocument, table: CheckTable) =>
  isTestable(document) &&
  applicableChecks(document, table).every((check) => outcomeOf(document, check) === Outcome.passed)

const hasPassedVisualCheck = (document: TestDocument) =>
  visualItems.every((_, place) => document.visualelka?.[place + 1]) && !getLi(document, 'visualelka').length

/** Builds the result of a table of checks from its items. */
export function genRes(document: TestDocument, table: CheckTable, lift: TestedLift): void {
  const { key, start, passed, failed } = results[table]
  const list = getLi(document, table).map(({ text }) => bullet + text)
  const positive = hasPassed(document, table) ? start(lift) + passed : incomplete
  actOf(document)[key] = list.length ? `${start(lift)}${failed}${list.join(';')}.` : positive
}

/**
 * Adds the results that an act lacks. A generated one that names no item is built again, because the checks may have
 * been copied, or the text made by an older version without any test. A full inspection has only the first result.
 */
export function completeResults(document: TestDocument, lift: TestedLift): void {
  const act = actOf(document)
  const isFull = lift.mname === 'full1'
  const tables: CheckTable[] = isFull ? ['safety'] : checkTables
  for (const table of tables) {
    const { key, start, passed } = results[table]
    if (['', incomplete, start(lift) + passed].includes(act[key] ?? '')) genRes(document, table, lift)
  }
  if (!isFull && hasPassedVisualCheck(document)) act.res_visual ||= visualPassed
}

/** The tables whose results may say that the lift has passed: only a generated one says for sure that it doesn't. */
export const passedTables = (act: AssessmentAct): CheckTable[] =>
  checkTables.filter((table) => {
    const { key, failed } = results[table]
    const text = act[key]
    return text && text !== incomplete && !text.includes(failed + bullet)
  })
