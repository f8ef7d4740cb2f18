/*
 * Describes a lift's row and builds the columns that lists of lifts share. `liftColumns` makes a
 * new array on each call and lets the caller hide the address or replace the state column, as the
 * history does. The types of lift come from the settings and are looked up when a cell or filter
 * needs them.
 */
import { addressGroup, assigned, careColumns, comment, whole } from '#app/desks/served/columns.ts'
import type { ServedUnit } from '#app/desks/served/record.ts'
import { codeTable } from '#lib/data/codes.ts'
import { data } from '#lib/data/settings.ts'
import * as column from '#lib/grid/columns.ts'

export type Lift = ServedUnit & {
  /** 0 when it is no longer served. */
  actual?: number | string
  /** The entrance and its letter. */
  front?: number
  front_l?: string
  /** Kilograms. */
  capacity?: number
  stops?: number
  storeys?: number
}

/**
 * Compared as text, so 0 and '0' both count. A missing `actual` does not: it becomes 'undefined',
 * and the lift is taken as served.
 */
export const isGivenUp = ({ actual }: Lift) => String(actual) === '0'

/**
 * By entrance number first, then by letter, so 2 with 'А' comes before 2 with 'Б'.
 */
export const byEntrance = { front: 'asc', front_l: 'asc' } as const

const liftStates = codeTable({
  0: { label: 'Есть заявка', icon: 'fas fa-play', color: 'text-warning' },
  1: { label: 'Не работает', icon: 'fas fa-pause', color: 'text-danger' },
  9: { label: 'В работе', icon: 'fas fa-play', color: 'text-success' },
})

/**
 * A function, since the settings may change or arrive after this module has loaded. Without the
 * list it gives an empty array.
 */
const liftTypes = () => Object.values(data.sets.lists?.Tipy_liftov?.items ?? {})

const liftType = assigned('maintenance', 'lifttype', 'Тип лифта', {
  // Ids are compared as numbers, so '3' finds 3. Ids of 0 or below are never matched, so a lift
  // whose type is 0 or unknown shows an empty cell.
  text: ({ lifttype }) =>
    liftTypes().find(({ id }) => Number(id) > 0 && Number(id) === Number(lifttype))?.name ?? '',
  // Offers all entries of the list, with an empty text for one that has no name.
  filter: () => liftTypes().map(({ id, name = '' }) => ({ value: String(id), text: name })),
})

const typedText = column.typed('text')

/**
 * The trailing `{}` lets it be called without arguments: the address is then shown and the state
 * comes from `stat`.
 */
export const liftColumns = ({
  hidesAddress = false,
  state = column.coded('stat', 'Статус', liftStates, { show: 'icon', width: 70 }),
} = {}): column.Columns => [
  column.id(),
  state,
  addressGroup(hidesAddress),
  column.number('front', 'Подъезд', { width: 115, edit: whole(99) }),
  column.text('front_l', 'Буква', { width: 95, edit: typedText }),
  column.text('regnum', 'Рег.№', { width: 90, edit: typedText }),
  column.text('nfactory', 'Зав.№', { width: 90, edit: typedText }),
  column.group('Характеристики', [
    column.quantity('storeys', 'Эт.', { whenOpen: true, width: 55, edit: whole(99) }),
    column.quantity('stops', 'Ост.', { whenOpen: true, width: 55, edit: whole(99) }),
    column.quantity('capacity', 'Грузоподъемность', { width: 90, edit: whole(100_000) }),
    liftType,
    column.quantity('speed', 'Скорость', {
      whenOpen: true,
      width: 85,
      edit: column.typed('number', { min: 0, max: 10, step: 0.01 }),
    }),
  ]),
  column.date('examindate', 'Освидетельствование', { width: 110, edit: column.typed('date') }),
  ...careColumns('maintenance'),
  column.text('arch1', 'Полка', { width: 70 }),
  column.text('arch2', 'Номер', { width: 70 }),
  comment,
]
