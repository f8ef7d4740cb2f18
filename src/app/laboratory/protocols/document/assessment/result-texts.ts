import { Standard } from '../../../codes.ts'
import type { ProtocolHeader } from '../../record.ts'
import { pairs } from '../../tables/measurements/circuits.ts'
import { storedNumber } from '../../tables/measurements/readings.ts'
import { type Assessed, failedInsulation } from '../contradictions.ts'
import type { TestDocument } from '../document.ts'
import { isHydraulic } from '../requirements.ts'
import { visualItems } from '../visual-check.ts'
import { type ActItem, type AssessmentAct, actOf, itemsOf } from './act.ts'
import type { CheckTable } from './check-texts.ts'
import { applicableChecks, checkTables, isTestable, Outcome, outcomeOf } from './checks.ts'

export type TestedLift = Assessed & Pick<ProtocolHeader, 'gost' | 'maindrive'>

const incomplete = 'Не все проверки пройдены.'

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

export const resultKeys = checkTables.map((table) => results[table].key)

/** The items of a table. */
const getLi = (document: TestDocument, table: string): ActItem[] =>
  itemsOf(document).filter(({ tab }) => tab === table)

const hasPassed = (document: TestDocument, table: CheckTable) =>
  !getLi(document, table).length &&
  applicableChecks(document, table).every((check) => outcomeOf(document, check) === Outcome.passed)

const hasPassedVisualCheck = (document: TestDocument) =>
  visualItems.every((_, place) => document.visualelka?.[place + 1]) && !getLi(document, 'visualelka').length

/** Whether the insulation and the earthing have a reading each. */
const isMeasured = ({ caeit, grounding }: TestDocument) =>
  Object.values(caeit ?? {}).some((circuit) => pairs.some(([pair]) => storedNumber(circuit?.[pair]) > 0)) &&
  Object.values(grounding ?? {}).some((point) => storedNumber(point?.z) > 0)

/** Lists the table's items. Without any, the text is about the lift as a whole, so the checks of both tables count. */
function resultFor(document: TestDocument, table: CheckTable, lift: TestedLift): string {
  const { start, passed, failed } = results[table]
  const list = getLi(document, table).map(({ text }) => bullet + text)
  if (list.length) return `${start(lift)}${failed}${list.join(';')}.`
  const isSound = isTestable(document) && checkTables.every((one) => hasPassed(document, one))
  return isSound ? start(lift) + passed : incomplete
}

/** Builds the result of a table of checks, whatever the act says now. The other one follows. */
export function genRes(document: TestDocument, table: CheckTable, lift: TestedLift): void {
  actOf(document)[results[table].key] = ''
  completeResults(document, lift)
}

/**
 * Adds the results that an act lacks, and builds those again that were generated without items. A full inspection gets
 * its second result with the first change in that table.
 */
export function completeResults(document: TestDocument, lift: TestedLift): void {
  const act = actOf(document)
  const isFull = lift.mname === 'full1'
  act.res_ub ??= ''
  if (!isFull) act.res_isp ??= ''
  for (const table of checkTables) {
    const { key, start, passed } = results[table]
    // The lift's drive may have been corrected since the text was generated.
    const positive = [0, 1].map((maindrive) => start({ ...lift, maindrive }) + passed)
    if (['', incomplete, ...positive].some((text) => text === act[key]))
      act[key] = resultFor(document, table, lift)
  }
  const isSound = hasPassedVisualCheck(document) && isMeasured(document) && !failedInsulation(document).length
  if (!isFull && isSound) act.res_visual ||= visualPassed
}

/** Whether a result may say that the lift has passed: only a generated one says for sure that it hasn't. */
export const saysPassed = (act: AssessmentAct): boolean =>
  checkTables.some((table) => {
    const { key, failed } = results[table]
    const text = act[key]
    return text && text !== incomplete && !text.includes(failed + bullet)
  })
