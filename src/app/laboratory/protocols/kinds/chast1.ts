/*
 * Defines the partial inspection, made after some of a lift's elements were replaced. The replaced
 * elements choose the requirement lists, which the requirements table, the act and the catalogue
 * share through one object. The visual check and the measurements are shown only if the cabinet
 * was replaced, and that also decides which kit of instruments is preset.
 */
import { Standard } from '../../codes.ts'
import { hasReplacedElements, isCabinetReplaced } from '../document/act/partial.ts'
import { mods } from '../tables/mods.ts'
import { RequirementLists } from '../tables/requirements/lists.ts'
import { electricalKit, measurements, requirementsTab, visualCheck } from './inspection.ts'
import { actTab, type Kind } from './kind.ts'

/**
 * Each item pairs a clause with the method of its check; the last has no method.
 */
const references = [
  ['ГОСТ Р 53780, 5.5.1.16', 'ГОСТ Р 53783, В.3.1.4'],
  ['ГОСТ Р 53780, 5.5.1.1, 5.5.1.2, 5.5.1.4, 5.5.1.5, 5.5.1.6, 5.5.1.9, 5.5.1.10', 'ГОСТ Р 53783, В.3.1.4'],
  ['ГОСТ Р 53780, 5.5.1.1-5.5.1.13, 5.5.1.15', 'ГОСТ Р 53783, В.3.1.4'],
  ['ГОСТ Р 53780, 5.5.6.1-5.5.6.4, 5.5.6.6-5.5.6.15', 'ГОСТ Р 53783, В.3.1.4'],
  ['ГОСТ Р 53780, 5.5.5.7,5.5.5.8, 5.5.1.13, 5.5.1.14', 'ГОСТ Р 53783, В.3.1.4'],
  ['ГОСТ Р 53780, 5.5.1.15, 5.5.5.2, 5.5.5.3'],
]

const mechanicalKit = { default: [2, 3, 4, 7, 14], min: 4 }

const nothingReplaced = { title: 'Что заменили?', text: 'Не указаны замененные элементы' }

/** The partial inspection, after some of a lift's elements were replaced. */
const chast1: Kind = (protocol) => {
  // Without replaced elements there is no selection, and the lists get undefined.
  const lists = new RequirementLists(protocol, (record) =>
    hasReplacedElements(record) ? { ndl: record.wparams, rksid: record.rksid, gost: record.gost } : undefined,
  )
  // A function, so that the record is read afresh at each call and a later change of the replaced
  // elements counts.
  const isElectrical = () => isCabinetReplaced(protocol.record)
  // Both families of standards get the same references here, unlike in the full assessment, where
  // each has its own clauses.
  const gost = { [Standard.gost53780]: references, [Standard.gost33984]: references }
  return {
    catalogue: lists,
    tables: [
      { table: mods.pribors(() => (isElectrical() ? electricalKit : mechanicalKit)), dv: 'tab1' },
      { table: mods.partialRequirements(lists), tab: requirementsTab },
      ...[visualCheck({ gost }), ...measurements].map((table) => ({ ...table, shown: isElectrical })),
      { table: mods.partialAct(lists), tab: actTab },
    ],
    // The tables' own test runs only once replaced elements are given; until then the answer is
    // the notice that they are missing.
    test: async (ofTables) => (hasReplacedElements(protocol.record) ? ofTables() : nothingReplaced),
  }
}

export default chast1
