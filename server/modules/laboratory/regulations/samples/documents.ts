/*
 * Builds the sample normative documents with their requirements and nonconformities from one table
 * of outlines. A document's place in that table gives its id, which the requirements repeat as
 * `nid`. Requirements come from the sections an outline lists, and nonconformities from the faults
 * attached to those requirements.
 */
import { numbered, once } from '#server/samples/records.ts'
import { lift, type Section, special } from './requirements.ts'

/**
 * These ids are places in `outlines`, counted from 1. Moving or inserting an outline without
 * changing them makes the sample sets point at the wrong documents.
 */
export const Document = {
  periodic53780: 1,
  periodic33984: 2,
  papers: 3,
  electric: 4,
  hydraulic: 5,
  smallGoods: 6,
  metal: 7,
  disabled: 8,
  fire: 9,
} as const

/** In the order of their codes, from 1. */
export const replacedElements: [name: string, section: Section][] = [
  ['канатоведущего шкива', lift.sheave],
  ['металлоконструкций кабины', lift.carFrame],
  ['противовеса', lift.counterweight],
  ['уравновешивающего устройства', lift.compensation],
  ['подъёмного механизма', lift.machine],
  ['тяговых элементов', lift.ropes],
  ['системы управления', lift.control],
  ['ограничителя скорости', lift.governor],
  ['ловителей', lift.safetyGear],
  ['буфера', lift.buffers],
  ['замка двери шахты', lift.locks],
  ['гидроагрегата', lift.powerUnit],
  ['гидроцилиндра', lift.cylinder],
  ['трубопровода', lift.pipes],
]

/**
 * Documents for replaced elements follow directly after the last named one, `fire`: element 1 has
 * document 10 and element 14 has document 23.
 */
export const documentOfElement = (code: number) => Document.fire + code

/**
 * Sections are compared by identity, so `without` takes the very arrays held in `lift`; an equal
 * copy would not be left out.
 */
const whole = Object.values(lift)
const without = (...left: Section[]) => whole.filter((section) => !left.includes(section))

type Outline = [name: string, title: string, gost: number, srv: string, sections: Section[]]

/** In the order of their ids. */
const outlines: Outline[] = [
  ['Периодика 53780', 'Требования при периодическом освидетельствовании', 0, '0', whole],
  ['Периодика 33984.1', 'Требования при периодическом освидетельствовании', 1, '0', without(lift.ageing)],
  ['Техническая документация', 'Перечень технической документации лифта', -1, '3', [special.papers]],
  [
    'Электрический лифт',
    'Требования к лифту с электрическим приводом',
    -1,
    '23',
    without(lift.powerUnit, lift.cylinder, lift.pipes),
  ],
  [
    'Гидравлический лифт',
    'Требования к лифту с гидравлическим приводом',
    -1,
    '23',
    without(lift.sheave, lift.machine, lift.counterweight, lift.compensation),
  ],
  [
    'Малый грузовой лифт',
    'Требования к малому грузовому лифту',
    -1,
    '23',
    [lift.shaft, lift.locks, lift.machine, lift.ropes, lift.wiring],
  ],
  ['Металлоконструкции', 'Контроль металлоконструкций лифта', -1, '2', [special.metal]],
  ['Перевозка инвалидов', 'Требования доступности лифта', -1, '23', [special.disabled]],
  ['Перевозка пожарных', 'Требования к лифту для пожарных', -1, '23', [special.fire]],
  ...replacedElements.map(
    ([name, section]): Outline => [`Замена ${name}`, `Требования после замены ${name}`, -1, '1', [section]],
  ),
]

/**
 * The work types are split into digits, '23' into ['2', '3'], which is the list form that the
 * entity stores.
 */
export const sampleDocuments = numbered(
  outlines.map(([name, title, gost, srv]) => ({
    name,
    title,
    gost,
    srv: [...srv],
    dsing: gost === 1 ? '2020-06-01' : '2016-03-15',
    comment: 'Учебный образец',
  })),
)

/**
 * Built once and shared, so that the `rid` of a nonconformity matches the id of its requirement.
 * Clause numbers count sections and lines within each document: the third line of the second
 * section becomes 2.3, and the same section may be numbered differently elsewhere. `more` comes
 * last and can override the defaults.
 */
const clauses = once(() =>
  numbered(
    outlines.flatMap(([, , , , sections], place) =>
      sections.flatMap((section, chapter) =>
        section.map(([title, more], line) => ({
          nid: place + 1,
          title,
          link: `Приложение В, п. ${chapter + 1}.${line + 1}`,
          def: 1,
          ...more,
        })),
      ),
    ),
  ),
)

/**
 * `faults` serve to build the nonconformities and are no field of a requirement.
 */
export const sampleRequirements = () => clauses().map(({ faults: _faults, ...requirement }) => requirement)

/**
 * A requirement without faults yields nothing. Faults of `crit` 5 get 30 days to be fixed, others
 * 0.
 */
export const sampleNonconformities = () =>
  clauses().flatMap(({ id: rid, nid, link, faults = [] }) =>
    faults.map(([crit, title, txt, visualelka = 0]) => ({
      nid,
      rid,
      title,
      txt,
      crit,
      visualelka,
      nlink: link.replace('Приложение', 'Прил.'),
      days: crit === 5 ? 30 : 0,
    })),
  )
