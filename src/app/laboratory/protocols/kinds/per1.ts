/*
 * Defines a kind from the shared inspection tables, its own lists of requirements and an act. Its
 * check before work runs the tables first and looks at the header only when they report no
 * problem. The tabs with measurements depend on who is signed in, but their tables are loaded and
 * checked for everybody.
 */
import { html } from 'lit-html'
import { isAdministrator, session } from '#lib/session/session.ts'
import { Standard } from '../../codes.ts'
import { mayStayEmpty } from '../../settings/flags.ts'
import type { ProtocolRecord } from '../record.ts'
import { mods } from '../tables/mods.ts'
import { RequirementLists } from '../tables/requirements/lists.ts'
import type { Problem } from '../tables/table.ts'
import { electricalKit, measurements, requirementsTab, visualCheck } from './inspection.ts'
import { actTab, type Kind, technicalRecordsTab } from './kind.ts'
import { missingFields } from './required-fields.ts'

/**
 * Keyed by the lift's standard. The two sets have six rows each, and the last row of both names
 * one document where the others name two.
 */
const references = {
  [Standard.gost53780]: [
    ['ГОСТ Р 53780 5.5.1.16', 'ГОСТ Р 53783 В.3.1.4'],
    ['ГОСТ Р 53780 5.5.1.1, 5.5.1.2, 5.5.1.4, 5.5.1.5, 5.5.1.6, 5.5.1.9, 5.5.1.10', 'ГОСТ Р 53783 В.3.1.4'],
    ['ГОСТ Р 53780 5.5.1.1-5.5.1.13, 5.5.1.15', 'ГОСТ Р 53783 В.3.1.4'],
    ['ГОСТ Р 53780 5.5.6.1-5.5.6.4, 5.5.6.6-5.5.6.15', 'ГОСТ Р 53783 В.3.1.4'],
    ['ГОСТ Р 53780 5.5.5.7,5.5.5.8, 5.5.1.13, 5.5.1.14', 'ГОСТ Р 53783 В.3.1.4'],
    ['ГОСТ Р 53780 5.5.1.15, 5.5.5.2, 5.5.5.3'],
  ],
  [Standard.gost33984]: [
    ['ГОСТ 33984.1 5.11.1.4, 5.6.2.2.1.6, 5.9.2.7', 'ГОСТ 34583 Е.2.1'],
    ['ГОСТ 33984.1 5.10.1.1.2, 5.10.1.2.1 , 5.10.5 ,5.10.6', 'ГОСТ 34583 Е.2.1'],
    ['ГОСТ 33984.1 5.10.1.1-5.10.1.1.6', 'ГОСТ 34583 Е.2.1'],
    ['ГОСТ 33984.1 5.10.6', 'ГОСТ 34583 Е.2.1'],
    ['ГОСТ 33984.1 5.10.9', 'ГОСТ 34583 Е.3.1.4'],
    ['ГОСТ 33984.1 5.10.10'],
  ],
}

/** Where a protocol names a second tester, the readings are his. */
const takesReadings = ({ sip2 }: ProtocolRecord) =>
  isAdministrator() || !(Number(sip2) > 0) || Number(sip2) === Number(session.user.id)

/**
 * One missing field gives a plain sentence, two or more give a list. With no number and no speed,
 * for example, the list has two items and the number comes first.
 */
function headerProblem(record: ProtocolRecord): Problem | undefined {
  const missing = missingFields(record, mayStayEmpty)
  if (!missing.length) return
  const text =
    missing.length === 1
      ? `Не указан параметр: ${missing[0]}`
      : html`Не указаны параметры: <ul class="text-start mt-2">${missing.map((name) => html`<li>${name}</li>`)}</ul>`
  return { title: 'Ошибка предварительной проверки!', text }
}

/** The periodic inspection. */
const per1: Kind = (protocol) => {
  // The lists get a function that picks the id and the standard out of a record, and the same
  // instance serves the requirements, the act and the catalogue.
  const lists = new RequirementLists(protocol, ({ rksid, gost }) => ({ id: rksid, gost }))
  // The conditions of the measurement tabs read protocol.record when they are called, because take
  // replaces that object. With sip2 at 7, user 5 doesn't see these tabs unless he is an
  // administrator; with sip2 at 0 everybody does.
  return {
    catalogue: lists,
    tables: [
      { table: mods.pribors(() => electricalKit), dv: 'tab1' },
      { table: mods.periodicRequirements(lists), tab: requirementsTab },
      visualCheck({ gost: references }),
      ...measurements.map((table) => ({ ...table, shown: () => takesReadings(protocol.record) })),
      { table: mods.techrec(), tab: technicalRecordsTab },
      { table: mods.periodicAct(lists), tab: actTab },
    ],
    copies: 'periodic',
    main: { showsServiceLife: true },
    test: async (ofTables) => (await ofTables()) ?? headerProblem(protocol.record),
  }
}

export default per1
