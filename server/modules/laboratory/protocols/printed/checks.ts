/*
 * Draws the check tables of a printed protocol, turning stored codes into words. Each function
 * takes one block of the document and returns content blocks, without the section heading. Some
 * tables list what the document stores, others walk a fixed list of names and look up each one's
 * entry, so that unfilled rows are printed too. Stored positions in those fixed lists count from
 * 1, hence the additions of one to array places.
 */
import { type CheckTable, TabLi } from '#app/laboratory/protocols/document/assessment/check-texts.ts'
import { deviceNames } from '#app/laboratory/protocols/document/assessment/devices.ts'
import { visualItems } from '#app/laboratory/protocols/document/visual-check.ts'
import { type Block, type Firm, russianDate, type Value } from '#server/authoring.ts'
import { requirements } from '../../regulations/documents.ts'
import { fieldsOf, written } from './values.ts'

const unchecked = 'Не проверено'

/**
 * The stored mark is the index: 1 prints "Выполняется", 3 prints "Не применимо". The order must
 * therefore stay as it is.
 */
const marks = [unchecked, 'Выполняется', 'Не выполняется', 'Не применимо']

/** A list of requirements, by the texts of their normative document. */
export function requirementMarks(firm: Firm, block: Value | undefined): Block[] {
  const rows = Object.entries(fieldsOf(block)).map(([id, mark]) => {
    // A requirement that is no longer found is still printed, under its number and with an empty
    // clause.
    const { title = `Требование ${id}`, link = '' } = firm.table(requirements).find(Number(id)) ?? {}
    return [title, link, marks[Number(mark)] ?? unchecked]
  })
  // An empty block gives a sentence instead of a table with no rows.
  if (!rows.length) return ['Требования не отмечены.']
  return [
    {
      columns: [
        { heading: 'Требование', share: 5 },
        { heading: 'Пункт', share: 1.9 },
        { heading: 'Результат', share: 1.5 },
      ],
      rows,
    },
  ]
}

export const visualCheck = (block: Value | undefined): Block[] => [
  {
    columns: [{ heading: 'Электрооборудование', share: 3 }, { heading: 'Результат' }],
    rows: visualItems.map((name, place) => [
      name,
      fieldsOf(block)[place + 1] ? 'Соответствует' : 'Не соответствует',
    ]),
  },
]

/** The outcomes of the checks of the safety devices, or of the lift's tests. */
export const outcomes = (tab: CheckTable, block: Value | undefined): Block[] => [
  {
    columns: [{ heading: 'Что проверено' }, { heading: 'Результат', share: 2 }],
    rows: TabLi[tab].flatMap(({ name, checks }, row) => {
      const stored = fieldsOf(block)[row + 1]
      // null is a value of its own here: the whole device is absent, and one row replaces all its
      // checks. A missing entry is different and prints each check as not done.
      if (stored === null) return [[name, 'Отсутствует в конструкции']]
      // The name stands only in the first row of its group. A stored 1 picks the first text; 0 or
      // nothing picks no text and falls back to the unchecked mark.
      return checks.map((texts, check) => [
        check ? '' : name,
        texts[Number(fieldsOf(stored)[check + 1]) - 1] ?? unchecked,
      ])
    }),
  },
]

/**
 * Indexed by the stored state, as the marks above are, but the kinds of damage within an element
 * are numbered from 0, in the order of the four headings.
 */
const metalStates = [unchecked, 'Нет', 'Отсутствует в конструкции', 'Есть']

export const metalStructure = (firm: Firm, block: Value | undefined): Block[] => [
  {
    columns: [
      { heading: 'Элемент', share: 3 },
      ...['Дефект', 'Неисправность', 'Износ', 'Коррозия'].map((heading) => ({ heading })),
    ],
    rows: Object.entries(fieldsOf(block)).map(([id, stored]) => [
      firm.table(requirements).find(Number(id))?.title ?? `Элемент ${id}`,
      ...[0, 1, 2, 3].map((kind) => metalStates[Number(fieldsOf(stored)[kind])] ?? unchecked),
    ]),
  },
]

export const safetyDevices = (block: Value | undefined): Block[] => [
  {
    columns: [
      { heading: 'Устройство' },
      { heading: 'Модель' },
      { heading: 'Изготовитель' },
      { heading: 'Сертификат', share: 1.6 },
      { heading: 'Соответствует' },
    ],
    rows: deviceNames.map((name, place) => {
      const { m, f, s, se, n, p, l } = fieldsOf(fieldsOf(block)[place + 1])
      // A device flagged as absent prints just two cells, and whatever else is stored for it is
      // ignored.
      if (Number(n)) return [name, 'Отсутствует в конструкции']
      const certificate = [written(s), se && `по ${russianDate(written(se))}`].filter(Boolean).join(' ')
      // Both matches may hold at once and are then joined by a comma; a zero or missing flag drops
      // out.
      const matches = [Number(p) && 'паспорту', Number(l) && 'сертификату на лифт'].filter(Boolean)
      return [name, written(m), written(f), certificate, matches.join(', ') || 'Не указано']
    }),
  },
]

const papers = {
  passport: 'Паспорт лифта',
  drawing: 'Установочный (монтажный) чертеж',
  elschema: 'Принципиальная эл.схема',
  instruction: 'Руководство по эксплуатации лифта',
  gidschema: 'Гидравлическая схема',
}

export const liftPapers = (block: Value | undefined, isHydraulic: boolean): Block[] => [
  {
    columns: [
      { heading: 'Документ', share: 2 },
      { heading: 'Наличие' },
      { heading: 'Состояние', share: 1.5 },
      { heading: 'Нормативным требованиям', share: 2 },
    ],
    rows: Object.entries(papers).flatMap(([key, name]) => {
      const stored = fieldsOf(block)[key]
      // Only one of the two schematics suits a drive, so a hydraulic lift skips elschema and the
      // others skip gidschema, even if an entry is stored. Papers without an entry are left out as
      // well.
      if (!stored || key === (isHydraulic ? 'elschema' : 'gidschema')) return []
      const { presence, condition, conformity } = fieldsOf(stored)
      return [
        [
          name,
          Number(presence) ? 'Имеется' : 'Отсутствует',
          Number(condition) ? 'Удовлетворительное' : 'Не удовлетворительное',
          written(conformity),
        ],
      ]
    }),
  },
]
