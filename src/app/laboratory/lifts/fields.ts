import { type CodeTable, codeTable } from '#lib/data/codes.ts'
import type { Fields } from '#lib/server/fields.ts'

/** Answers the selects of all fields of the kind `reference`. */
export const liftHelper = 'laboratory/requests/data/helper'

/** What a field is on every screen. `label` and `width` are those of its column; a screen may have its own. */
type LiftField = { label: string; width?: number } & (
  | { kind: 'text' | 'date' | 'month' }
  | { kind: 'number'; step?: number }
  /** The id of another record, whose name comes as `<field>_txt`; its list is narrowed by the `parent` field. */
  | { kind: 'reference'; parent?: 'scid' | 'owner' }
  /** `offers` are the codes that can be chosen, where that is not all of them. */
  | { kind: 'code'; codes: CodeTable; offers?: number[]; show?: 'icon' }
)

const converters = codeTable({
  0: { label: 'Не известно', icon: 'fas fa-circle-question', color: 'text-info' },
  1: { label: 'Отсутствует', icon: 'fas fa-minus', color: 'text-danger' },
  2: { label: 'Есть', icon: 'fas fa-check', color: 'text-success' },
})

const groundings = codeTable({
  0: { label: 'Не указан' },
  1: { label: 'TNC (4)' },
  2: { label: 'TNS (5)' },
  3: { label: 'TNC-S (смешанный)' },
})

export const drives = codeTable({ 0: { label: 'Электрический' }, 1: { label: 'Гидравлический' } })

const doors = codeTable({ 0: { label: 'Автоматический' }, 1: { label: 'Ручной' } })

/** The fields of a lift, each described once. */
export const liftFields = {
  address: { label: 'Улица/Дом', width: 250, kind: 'reference' },
  front: { label: 'Подъезд', width: 80, kind: 'text' },
  idnum: { label: 'Рег/зав №', width: 100, kind: 'text' },
  mtn: { label: 'Месяц готовности', width: 140, kind: 'month' },
  plandat: { label: 'Плановая дата', width: 150, kind: 'date' },
  sip: { label: 'Назначенный специалист', width: 190, kind: 'reference' },
  sip2: { label: 'Второй специалист', width: 160, kind: 'reference' },
  trainee: { label: 'Стажер', width: 140, kind: 'reference' },
  expr: { label: 'Эксперт', width: 140, kind: 'reference' },
  scid: { label: 'Спец.организация', width: 190, kind: 'reference' },
  prorab: { label: 'Прораб', width: 150, kind: 'reference', parent: 'scid' },
  owner: { label: 'Владелец', width: 190, kind: 'reference' },
  uowner: { label: 'Представитель владельца', width: 150, kind: 'reference', parent: 'owner' },
  factory: { label: 'Изготовитель', width: 150, kind: 'reference' },
  ltp: { label: 'Назначение', width: 130, kind: 'reference' },
  gp: { label: 'Г/П', width: 70, kind: 'number' },
  speed: { label: 'Скор', width: 70, kind: 'number', step: 0.01 },
  stops: { label: 'Остановок', width: 95, kind: 'number' },
  ystart: { label: 'Год ввода', width: 90, kind: 'number' },
  freq: { label: 'Частотник', width: 95, kind: 'code', codes: converters, show: 'icon' },
  grounding: { label: 'Заземление', width: 150, kind: 'code', codes: groundings, offers: [0, 1, 2] },
  maindrive: { label: 'Гл. привод', width: 130, kind: 'code', codes: drives },
  door: { label: 'Двери', width: 135, kind: 'code', codes: doors },
  price: { label: 'Цена', kind: 'number', step: 0.01 },
  comment: { label: 'Комментарий', width: 200, kind: 'text' },
  dop1: { label: 'Доп.1', kind: 'text' },
  dop2: { label: 'Доп.2', kind: 'text' },
  dop3: { label: 'Доп.3', kind: 'text' },
  dopn: { label: 'Доп.#', kind: 'text' },
} as const satisfies Record<string, LiftField>

export type LiftKey = keyof typeof liftFields

export const liftField = (key: LiftKey): LiftField => liftFields[key]

export function parentOf(key: LiftKey): 'scid' | 'owner' | undefined {
  const field = liftField(key)
  return field.kind === 'reference' ? field.parent : undefined
}

/** What a select asks `liftHelper` for this field of a lift. */
export function feedOf(key: LiftKey, lift: Record<string, unknown>): Fields {
  const parent = parentOf(key)
  return { input: key, ...(parent && { parm1: String(lift[parent] ?? '') }) }
}
