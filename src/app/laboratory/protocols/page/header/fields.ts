/*
 * Describes the header of a protocol as data: for each field its caption, icon and editor, and the
 * conditions under which it is shown or can be edited. The functions that draw and edit the header
 * look a field up in `headerFields` and apply these rules to the current record. `panels` groups
 * the same names and sets their order. A new field needs an entry in both, since a name missing
 * from `panels` is never reached when the next empty field is sought.
 */
import { type CodeTable, codeTable } from '#lib/data/codes.ts'
import { isAdministrator } from '#lib/session/session.ts'
import { fromDB } from '#lib/text/dates.ts'
import { Assessment, assessments, replacedElements, Status, standards } from '../../../codes.ts'
import { liftFields, liftHelper } from '../../../lifts/fields.ts'
import { type ProtocolRecord, protocols } from '../../record.ts'
import type { MainTab } from '../../running-kind.ts'

export type Editor =
  | { type: 'text' | 'number' | 'date'; min?: number; max?: number; step?: number; maxLength?: number }
  /** A list that the server searches. */
  | { type: 'search'; path: string; clearable?: boolean; warning?: string }
  | { type: 'codes'; codes: CodeTable; multiple?: boolean }
  /** A dialog of its own. */
  | { type: 'testDate' | 'approvalDate' }

/** One line of the protocol's header. Its caption and its unit are those of the record. */
interface HeaderField {
  /**
   * Stands directly before the value, so it brings its own colon and space.
   */
  prefix: string
  icon: string
  /** The id of its line. */
  id?: string
  /**
   * Without an editor the line is plain text, whatever `editable` says.
   */
  editor?: Editor
  /** The shown value, where it is neither the field's `_txt` nor the field itself. */
  text?(record: ProtocolRecord): string | null | undefined
  /**
   * Left out, the line is shown in every state. A name in the page's `revealed` set is shown even
   * when this returns false.
   */
  shown?(record: ProtocolRecord, ofKind: MainTab): boolean | undefined
  /** When it can be edited; by default as long as the lift's data can. */
  editable?(record: ProtocolRecord): boolean
  /** It may stay empty, and opens only when it is clicked. */
  optional?: boolean
}

/**
 * Numbers the labels from `first`: two labels with `first` 1 get the codes 1 and 2.
 */
const labelled = (labels: string[], first: number) =>
  codeTable(Object.fromEntries(labels.map((label, place) => [first + place, { label }])))

/**
 * A label's place is its code, here 0 to 4, so a label put in the middle would change the meaning
 * of stored values. Code 0 has the label that `shownValue` treats as empty.
 */
const machineRooms = labelled(['Не указано', 'Без МП', 'Верхнее', 'Нижнее', 'Нижнее боковое'], 0)

/**
 * `as const` keeps `type` a literal; as a plain string it would not fit the `Editor` union.
 */
const ofLifts = { type: 'search', path: liftHelper } as const
const ofProtocol = { type: 'search', path: `${protocols}/helper` } as const
const amount = { type: 'number', min: 0 } as const
const maxStops = 200

/**
 * Rests on the numeric order of the status codes: whatever lies below `approved` counts as before
 * approval.
 */
const beforeApproval = ({ status }: ProtocolRecord) => status < Status.approved
const always = () => true

/** A draft needs the pressure and the service life, also where its kind doesn't show them later. */
const isNew = ({ status }: ProtocolRecord) => status === Status.new

/**
 * Only administrators get a button on these lines; others see plain text. `optional` also decides
 * whether the choice can be cleared, so the first tester can be replaced but not removed.
 */
const tester = (id: string, prefix: string, optional: boolean): HeaderField => ({
  id,
  prefix,
  icon: 'fa-user',
  editor: { ...ofProtocol, clearable: optional },
  shown: beforeApproval,
  editable: isAdministrator,
  optional,
})

/**
 * `satisfies` checks that each key belongs to the record and yet keeps the exact keys, from which
 * `FieldName` is derived. A type annotation in its place would lose them.
 */
const fields = {
  ptp: {
    prefix: 'Тип протокола: ',
    icon: 'fa-clipboard-list',
    // An unknown code gives undefined, and `textOf` then falls back on the record's own text or
    // value.
    text: ({ ptp }) => assessments.get(ptp)?.label,
    shown: beforeApproval,
  },
  gost: {
    prefix: 'Стандарт: ',
    icon: 'fa-book',
    text: ({ gost }) => standards.get(gost)?.label,
    editor: { ...ofLifts, warning: 'Внимание! После смены ГОСТа, записи будут обнулены!' },
  },
  wparams: {
    prefix: 'Замена: ',
    icon: 'fa-screwdriver-wrench',
    // Unknown codes turn into an empty list and vanish in the flattening, so no stray commas
    // appear. With no codes the result is an empty string, which `??` in `textOf` lets stand, and
    // the line reads as not given.
    text: ({ wparams }) => wparams.flatMap((code) => replacedElements.get(code)?.label ?? []).join(', '),
    editor: { type: 'codes', codes: replacedElements, multiple: true },
    // Replaced elements matter for a partial assessment alone; with another type the line is
    // hidden and the chain of empty fields skips it.
    shown: ({ ptp }) => ptp === Assessment.partial,
  },
  tdate: {
    id: 'Prt_TDate',
    prefix: 'Дата испытаний: ',
    icon: 'fa-calendar-day',
    text: ({ tdate }) => fromDB(tdate),
    editor: { type: 'testDate' },
    shown: beforeApproval,
    editable: always,
  },
  pdate: {
    id: 'pdate_ibx',
    prefix: 'Дата утверждения: ',
    icon: 'fa-calendar-check',
    text: ({ pdate }) => fromDB(pdate),
    editor: { type: 'approvalDate' },
    // Hidden while the protocol is new or a draft, and again once it is approved.
    shown: ({ status }) => status === Status.inWork || status === Status.onApproval,
    editable: always,
    optional: true,
  },
  prnum: {
    prefix: 'Протокол №: ',
    icon: 'fa-hashtag',
    editor: { type: 'text', maxLength: 30 },
    // A number that stays reserved after a step back is released here.
    shown: (record) => beforeApproval(record) && Boolean(record.prnum),
    editable: always,
    optional: true,
  },
  sip: tester('Prot_SIP1', 'Испытатель: ', false),
  sip2: tester('Prot_SIP2', 'Испытатель 2: ', true),
  trainee: tester('Prot_Trainee', 'Стажер: ', true),
  expr: {
    prefix: 'Эксперт: ',
    icon: 'fa-user-tie',
    editor: { ...ofProtocol, clearable: true },
    // Both conditions must hold, so an expert already set disappears from the header when the type
    // changes.
    shown: (record) => beforeApproval(record) && record.ptp === Assessment.examination,
    editable: always,
    optional: true,
  },

  temp: {
    prefix: 'Температура: ',
    icon: 'fa-temperature-half',
    editor: { type: 'number' },
    editable: beforeApproval,
  },
  hum: {
    prefix: 'Влажность: ',
    icon: 'fa-droplet',
    editor: { ...amount, max: 100 },
    editable: beforeApproval,
  },
  pressure: {
    id: 'pressureIn',
    prefix: 'Давление: ',
    icon: 'fa-gauge',
    editor: amount,
    // The flag comes from the kind's `main()`. While no kind is present it is undefined, and then
    // only a new protocol shows the line.
    shown: (record, { showsPressure }) => showsPressure || isNew(record),
    editable: beforeApproval,
  },

  address: { prefix: 'Адрес: ', icon: 'fa-location-dot' },
  idnum: { prefix: 'Рег/Зав № ', icon: 'fa-barcode', editor: { type: 'text' } },
  ltp: { prefix: 'Тип лифта: ', icon: 'fa-elevator', editor: ofLifts },
  gp: { prefix: 'Г/П: ', icon: 'fa-weight-hanging', editor: amount },
  speed: { prefix: 'Скорость: ', icon: 'fa-gauge-high', editor: amount },
  stops: {
    prefix: 'Остановок: ',
    icon: 'fa-layer-group',
    editor: { type: 'number', min: 1, max: maxStops, step: 1 },
  },
  ystart: { prefix: 'Год установки: ', icon: 'fa-calendar', editor: { type: 'number', step: 1 } },
  factory: { prefix: 'Изготовитель: ', icon: 'fa-industry', editor: ofLifts },
  modid: {
    prefix: 'Модель лифта: ',
    icon: 'fa-tag',
    // The model's name goes before its id, and the id is shown where there is no name.
    text: ({ modid, modid_txt }) => modid_txt ?? modid?.toString(),
    // There is no editor, so an empty line could not be filled here; it appears when the kind
    // wants it or a model is known.
    shown: ({ modid, modid_txt }, { showsModel }) => showsModel || Boolean(modid ?? modid_txt),
    optional: true,
  },
  maindrive: { prefix: 'Главный привод: ', icon: 'fa-gears', editor: ofLifts },
  door: {
    prefix: 'Привод дверей: ',
    icon: 'fa-door-open',
    editor: { type: 'codes', codes: liftFields.door.codes },
  },
  grounding: { prefix: 'Система заземления: ', icon: 'fa-plug', editor: ofLifts },
  freq: { prefix: 'Частотник: ', icon: 'fa-wave-square', editor: ofLifts },
  mr: {
    prefix: 'Машинное помещение: ',
    icon: 'fa-warehouse',
    editor: { type: 'codes', codes: machineRooms },
  },
  has_lp: {
    prefix: 'Ловители противовеса: ',
    icon: 'fa-anchor',
    editor: { type: 'codes', codes: labelled(['Отсутствуют', 'Есть'], 1) },
  },
  ex_date: {
    id: 'exDate',
    prefix: 'Срок эксплуатации до: ',
    icon: 'fa-hourglass-end',
    text: ({ ex_date }) => fromDB(ex_date),
    editor: { type: 'date' },
    // `findNext` passes this field over, so an empty date does not open by itself.
    shown: (record, { showsServiceLife }) => showsServiceLife || isNew(record),
  },

  scid: {
    prefix: 'Спец.Организация: ',
    icon: 'fa-helmet-safety',
    editor: ofLifts,
    editable: beforeApproval,
  },
  prorab: { prefix: 'Представитель: ', icon: 'fa-user', editor: ofProtocol, editable: beforeApproval },
  owner: { prefix: 'Владелец: ', icon: 'fa-building', editor: ofLifts, editable: beforeApproval },
  uowner: { prefix: 'Представитель: ', icon: 'fa-user', editor: ofProtocol, editable: beforeApproval },
} satisfies { [Name in keyof ProtocolRecord]?: HeaderField }

export type FieldName = keyof typeof fields

/**
 * The wider type lets callers read `shown`, `editable` and `optional` for any name, though many
 * entries leave them out.
 */
export const headerFields: Record<FieldName, HeaderField> = fields

/**
 * Keys from a server reply are arbitrary strings; `hasOwn` keeps inherited names such as
 * "toString" from passing as fields.
 */
export const isHeaderField = (name: string): name is FieldName => Object.hasOwn(fields, name)

/**
 * The order within `names` is also the order in which empty fields are offered for filling.
 */
export const panels: { title: string; icon: string; names: FieldName[] }[] = [
  {
    title: 'Испытания',
    icon: 'fas fa-clipboard-check',
    names: ['ptp', 'gost', 'wparams', 'tdate', 'pdate', 'prnum', 'sip', 'sip2', 'trainee', 'expr'],
  },
  { title: 'Условия', icon: 'fas fa-cloud-sun', names: ['temp', 'hum', 'pressure'] },
  {
    title: 'Лифт',
    icon: 'fas fa-elevator',
    names: [
      ...(['address', 'idnum', 'ltp', 'gp', 'speed', 'stops', 'ystart', 'factory', 'modid'] as const),
      ...(['maindrive', 'door', 'grounding', 'freq', 'mr', 'has_lp', 'ex_date'] as const),
    ],
  },
  { title: 'Организации', icon: 'fas fa-handshake', names: ['scid', 'prorab', 'owner', 'uowner'] },
]
