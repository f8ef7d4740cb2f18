/*
 * Assembles the printed texts of a protocol: the full one, the act alone, and the table of stops.
 * Each starts by loading the lift, the protocol and the document by one shared id. The full text
 * then picks the tables that are filled and apply to this inspection, and sets them between the
 * header facts and the conclusion. The act uses the same header, findings and conclusion, so
 * changes to those show in both.
 */
import type { Block, Firm, Value, Values } from '#server/authoring.ts'
import { Assessment } from '../../codes.ts'
import { lifts } from '../../requests/lifts.ts'
import { documentOf } from '../documents.ts'
import { protocols } from '../protocols.ts'
import {
  liftPapers,
  metalStructure,
  outcomes,
  requirementMarks,
  safetyDevices,
  visualCheck,
} from './checks.ts'
import { conclusion, findings, signers } from './conclusion.ts'
import {
  designFacts,
  liftFacts,
  parameterFacts,
  replacedIn,
  surroundingFacts,
  usedInstruments,
} from './header.ts'
import { earthing, insulation, liftTests, phaseZero, technicalRecords } from './measurements.ts'
import { fieldsOf } from './values.ts'

/**
 * What a table may need besides its own block; it is built once per text and handed to each draw
 * function.
 */
interface Printed {
  firm: Firm
  record: Values
  isHydraulic: boolean
}

type Draw = (block: Value | undefined, printed: Printed) => Block[]

/**
 * The tables of plain requirements share this one. The technical documentation uses it as well
 * when its block has no passport key, and otherwise prints the list of papers.
 */
const marks: Draw = (block, { firm }) => requirementMarks(firm, block)

/** The tables of all kinds of protocols in the order of the sheet, by their keys. */
const tables: Record<string, [heading: string, draw: Draw]> = {
  techdoc: [
    'Техническая документация',
    (block, printed) =>
      'passport' in fieldsOf(block) ? liftPapers(block, printed.isHydraulic) : marks(block, printed),
  ],
  devcheck: ['Устройства безопасности', safetyDevices],
  tab2: ['Требования, подлежащие контролю', marks],
  requirements: ['Требования, подлежащие контролю', marks],
  metal: ['Обследование металлоконструкции', (block, { firm }) => metalStructure(firm, block)],
  testLift: ['Данные испытаний', liftTests],
  safety: ['Функционирование устройств безопасности', (block) => outcomes('safety', block)],
  elv: ['Испытания лифта', (block) => outcomes('elv', block)],
  visualelka: ['Визуальный контроль электрооборудования', visualCheck],
  caeit: ['Сопротивление изоляции, МОм', insulation],
  grounding: ['Заземление', earthing],
  overcurrent: ['Цепь «фаза–нуль»', phaseZero],
  sedentary: ['Требования для перевозки инвалидов', marks],
  fire: ['Требования для перевозки пожарных', marks],
  techrec: ['Техническая запись', (block, { record }) => technicalRecords(block, Number(record.stops))],
}

/**
 * These tables are left out of a partial inspection unless the code below is among the replaced
 * elements.
 */
const electrical = ['visualelka', 'caeit', 'grounding', 'overcurrent']
const controlCabinet = '7'
const no = 1

/** Whether the protocol's page shows this table too. */
function applies(key: string, document: Values, record: Values): boolean {
  // Only a stored 1 hides these two tables. Any other value shows them, and so does a missing one,
  // since its number is NaN and never equals 1.
  if (key === 'sedentary' || key === 'fire') return Number(fieldsOf(document.main)[key]) !== no
  const isPartial = Number(record.tp) === Assessment.partial
  // For inspections that are not partial the first half is already true. A partial one with
  // wparams [7] shows the electrical tables, with [3] it hides them, and its other tables are not
  // affected.
  return !(isPartial && electrical.includes(key)) || replacedIn(record).includes(controlCabinet)
}

function stored(firm: Firm, id: number) {
  const lift: Values = firm.table(lifts).shown(id) ?? {}
  const protocol: Values = firm.table(protocols).shown(id) ?? {}
  // The protocol is spread last, so its fields win over the lift's fields of the same name. Both
  // are also returned apart, because the signers need to tell them from each other.
  return { lift, protocol, record: { ...lift, ...protocol }, document: fieldsOf(documentOf(firm, id)) }
}

/** All that a protocol's document holds. */
export function protocolText(firm: Firm, id: number): Block[] {
  const { lift, protocol, record, document } = stored(firm, id)
  const printed = { firm, record, isHydraulic: Number(record.maindrive) === 1 }
  // Going through the tables, not the document, fixes the order of the sheet and ignores document
  // keys that have no table. A table needs a block in the document as well as leave from applies.
  const filled = Object.entries(tables).filter(([key]) => document[key] && applies(key, document, record))
  return [
    ...liftFacts(record),
    ...designFacts(record),
    ...parameterFacts(document.main),
    { heading: 'Условия и средства измерения' },
    ...surroundingFacts(record),
    ...usedInstruments(firm, document.pribors, String(record.tdate ?? '')),
    ...filled.flatMap(([key, [heading, draw]]) => [{ heading }, ...draw(document[key], printed)]),
    ...findings(document, record),
    { heading: 'Заключение' },
    ...conclusion(document, record),
    { heading: 'Подписи' },
    ...signers(firm, lift, protocol),
  ]
}

/** What was found and concluded, without the tables. */
export function actText(firm: Firm, id: number): Block[] {
  const { lift, protocol, record, document } = stored(firm, id)
  return [
    ...liftFacts(record),
    ...findings(document, record),
    { heading: 'Заключение' },
    ...conclusion(document, record),
    { heading: 'Подписи' },
    ...signers(firm, lift, protocol),
  ]
}

export function stopsText(firm: Firm, id: number): Block[] {
  const { record, document } = stored(firm, id)
  // The number of rows comes from the lift's stops, not from the readings stored.
  return technicalRecords(document.techrec, Number(record.stops))
}
