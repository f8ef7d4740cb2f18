import type { ProtocolHeader } from '../record.ts'
import { circuits, pairs } from '../tables/measurements/circuits.ts'
import { calcRas, checkRZclass, phases, ratioVerdict } from '../tables/measurements/overcurrent/phase-zero.ts'
import { storedNumber } from '../tables/measurements/readings.ts'
import { allFindings } from './act/act.ts'
import { isCabinetReplaced } from './act/partial.ts'
import { isLowRisk, itemsOf } from './assessment/act.ts'
import { type CheckTable, TabLi } from './assessment/check-texts.ts'
import {
  applicableChecks,
  checkTables,
  isRaisedBy,
  isTestable,
  Outcome,
  outcomeOf,
} from './assessment/checks.ts'
import { defectKinds, Metal } from './assessment/metal.ts'
import type { TestDocument } from './document.ts'
import { listed } from './entries.ts'
import { Mark, type Marks } from './marks.ts'
import { visualItems } from './visual-check.ts'

/** The kind that laid the document out, and what was replaced before a partial inspection. */
export type Assessed = Partial<Pick<ProtocolHeader, 'mname' | 'wparams'>>

/** A finding or an item of an act, by the hint that it was made from. */
export interface Linked {
  val: number | string
  nd?: number
}

/** What the normative documents say about a document's entries. */
export interface Catalogue {
  /** The title of a row of a table. */
  titleOf?(table: string, id: number): string | undefined
  /** The item of the visual check that a finding's hint concerns; 0 for none. */
  visualItemOf(finding: Linked): number
}

/** The heading before the texts of each kind. */
const headings = {
  missing: '',
  finding: '',
  suspension: '',
  check: '',
  open: 'Не проверено',
  mark: 'Не выполняется',
  metal: 'Металлоконструкция',
  insulation: 'Сопротивление изоляции ниже допустимого',
  loop: 'Цепь «фаза–нуль» не соответствует аппарату защиты',
  visual: 'Визуальный контроль не пройден',
}

export interface Contradiction {
  /** `missing` is a conclusion that was never drawn, `open` a check that was not made. */
  by: keyof typeof headings
  text: string
  /** The act has an entry for it, which counts for the verdict in its place. */
  hasEntry?: boolean
}

const noCatalogue: Catalogue = { visualItemOf: () => 0 }

/**
 * All that contradicts a positive conclusion or result. Defects of low risk, and the marks that stand for them, do not:
 * the lift may run with them. A failed item of the visual check always contradicts that check's result.
 */
export function contradictions(
  document: TestDocument,
  { mname, wparams = [] }: Assessed,
  catalogue = noCatalogue,
): Contradiction[] {
  const isPartial = mname === 'chast1'
  const isInspection = isPartial || mname === 'per1'
  const found = isInspection
    ? [...inspectionFindings(document, isPartial), ...unwrittenMarks(document, ['tab2'], catalogue)]
    : [
        ...assessmentFindings(document),
        ...unwrittenMarks(document, ['techdoc', 'requirements', 'sedentary', 'fire'], catalogue),
        ...unwrittenDefects(document, catalogue),
      ]
  // Without the control cabinet nothing electrical was tested.
  if (isPartial && !isCabinetReplaced({ wparams })) return found
  return [
    ...found,
    ...failedInsulation(document),
    ...failedLoops(document),
    ...failedVisualItems(document, catalogue),
  ]
}

const as = (by: Contradiction['by'], texts: string[]): Contradiction[] => texts.map((text) => ({ by, text }))

function inspectionFindings(document: TestDocument, isPartial: boolean): Contradiction[] {
  const { act } = document
  const findings = isPartial ? allFindings(document) : listed(act?.crit)
  const isSuspended = isPartial && act?.recomend?.[1]
  return [
    ...as(
      'finding',
      findings.map(({ text }) => text),
    ),
    ...as('suspension', isSuspended ? ['Использование лифта приостановлено'] : []),
  ]
}

function assessmentFindings(document: TestDocument): Contradiction[] {
  const others = itemsOf(document).filter(
    (item) => !isLowRisk(item) && !checkTables.some((one) => one === item.tab),
  )
  return [
    ...as(
      'finding',
      others.map(({ text }) => text),
    ),
    ...checkTables.flatMap((table) => checkFindings(document, table)),
    ...as('open', isTestable(document) ? [] : ['ни одна проверка не применима']),
  ]
}

/** A failed check and its item are listed once. */
function checkFindings(document: TestDocument, table: CheckTable): Contradiction[] {
  const items = itemsOf(document).filter((item) => item.tab === table && !isLowRisk(item))
  const checks = applicableChecks(document, table)
  const failed = checks.filter(
    (check) => outcomeOf(document, check) > Outcome.passed && !items.some((item) => isRaisedBy(item, check)),
  )
  const open = checks.filter((check) => outcomeOf(document, check) === Outcome.none)
  return [
    ...as('check', [
      ...items.map(({ text }) => text),
      ...failed.map((check) => check.outcomes[outcomeOf(document, check) - 1] ?? ''),
    ]),
    ...as('open', [...new Set(open.map(({ row }) => TabLi[table][row - 1]?.name ?? ''))]),
  ]
}

type MarkTable = 'tab2' | 'techdoc' | 'requirements' | 'sedentary' | 'fire'

function unwrittenMarks(document: TestDocument, tables: MarkTable[], catalogue: Catalogue): Contradiction[] {
  const inInspection = allFindings(document).map(({ rid }) => `tab2 ${rid}`)
  const written = [...inInspection, ...itemsOf(document).map(({ tab, tv }) => `${tab} ${tv}`)]
  return tables.flatMap((table) => {
    const marks: Marks = document[table] ?? {}
    const failed = Object.keys(marks).filter((id) => Number(marks[id]) === Mark.fails)
    const unwritten = failed.filter((id) => !written.includes(`${table} ${id}`))
    return as(
      'mark',
      unwritten.map((id) => catalogue.titleOf?.(table, Number(id)) ?? `требование ${id}`),
    )
  })
}

function unwrittenDefects(document: TestDocument, catalogue: Catalogue): Contradiction[] {
  const items = itemsOf(document).filter(({ tab }) => tab === 'metal')
  return Object.entries(document.metal ?? {}).flatMap(([id, states]) =>
    defectKinds.flatMap((name, kind) => {
      const isWritten = items.some(({ tv, tp }) => Number(tv) === Number(id) && Number(tp) === kind)
      if (Number(states?.[kind]) !== Metal.defective || isWritten) return []
      return as('metal', [
        `${catalogue.titleOf?.('metal', Number(id)) ?? `элемент ${id}`} (${name.toLowerCase()})`,
      ])
    }),
  )
}

export function failedInsulation({ caeit }: TestDocument): Contradiction[] {
  const failed = circuits.filter((_, place) => {
    const row = caeit?.[place + 1]
    const readings = pairs.map(([pair]) => storedNumber(row?.[pair]))
    return readings.some((reading) => reading > 0 && reading < storedNumber(row?.d))
  })
  return as('insulation', failed)
}

const phaseNames = { a: 'A', b: 'B', c: 'C' }
const ratioNames = { tr: 'тепловой расцепитель', emr: 'электромагнитный расцепитель' }

function failedLoops({ overcurrent }: TestDocument): Contradiction[] {
  const rows = overcurrent ?? {}
  // A fuse has no electromagnetic release.
  const ratios = '2' in rows ? (['tr'] as const) : (['tr', 'emr'] as const)
  return Object.values(rows).flatMap((stored) => {
    const row = calcRas(stored)
    const failed = [
      ...phases
        .filter((phase) => checkRZclass(row[`${phase}r`], row.min) === 'failed')
        .map((phase) => `фаза ${phaseNames[phase]}`),
      ...ratios.filter((ratio) => ratioVerdict(row, ratio) === 'failed').map((ratio) => ratioNames[ratio]),
    ]
    return as('loop', failed)
  })
}

function failedVisualItems(document: TestDocument, catalogue: Catalogue): Contradiction[] {
  const items = itemsOf(document)
  const written = [...allFindings(document), ...items].map((finding) => catalogue.visualItemOf(finding))
  const failed = visualItems.flatMap((text, place) =>
    document.visualelka?.[place + 1]
      ? []
      : { by: 'visual' as const, text, hasEntry: written.includes(place + 1) },
  )
  // An item in the user's own words doesn't say which of them it is about.
  const inOwnWords = items.filter((item) => item.tab === 'visualelka' && !catalogue.visualItemOf(item))
  const isEachWritten = failed.filter(({ hasEntry }) => !hasEntry).length <= inOwnWords.length
  return isEachWritten ? failed.map((one) => ({ ...one, hasEntry: true })) : failed
}

/** One line of text for each kind. */
export function linesOf(found: Contradiction[]): string[] {
  const kinds = new Set(found.map(({ by }) => by))
  return [...kinds].flatMap((kind) => {
    const texts = found.flatMap(({ by, text }) => (by === kind ? text : []))
    return headings[kind] ? `${headings[kind]}: ${texts.join('; ')}` : texts
  })
}
