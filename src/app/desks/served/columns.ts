import './served.css'
import * as column from '#lib/grid/columns.ts'
import type { DeskName } from '../desk.ts'

export const addressColumns = (hidden = false): column.Column[] => [
  column.text('city', 'Город', { whenOpen: true, width: 120, hidden }),
  column.text('citydist', 'Район', { whenOpen: true, width: 120, hidden }),
  column.reference('address', 'Полный адрес', { whenOpen: true, width: 300, hidden }),
  column.text('short_address', 'Адрес', { width: 230, hidden }),
  column.text('street', 'Улица', { whenOpen: true, width: 180, hidden }),
  column.text('house', 'Дом', { whenOpen: true, width: 70, hidden }),
]

/** Hidden in a list of one address. */
export const addressGroup = (hidden = false) => column.group('Адрес', addressColumns(hidden))

export const whole = (max: number) => column.typed('number', { min: 0, max })

/** A reference that is chosen from a list of the desk's helper. */
export const assigned = (
  desk: DeskName,
  field: string,
  heading: string,
  { input = field, ...options }: column.ColumnOptions & { input?: string } = {},
) =>
  column.reference(field, heading, {
    width: 150,
    edit: column.serverSelect(`${desk}/helper`, { params: () => ({ input }) }),
    ...options,
  })

export const entrances = column.number('front', 'Подъездов', { hidden: true, width: 90, edit: whole(50) })

export const comment = column.text('comment', 'Комментарий', { width: 200, grows: true })

/** What the addresses of both desks end with. */
export const customerAndNotes = [
  column.reference('client', 'Заказчик', { width: 200 }),
  // A second column of one field has an id that the server can neither sort nor filter by.
  column.text('client', 'Владелец', { hidden: true, sortable: false, filter: 'none' }),
  comment,
  column.text('dop1', 'Доп 1', { hidden: true }),
  column.text('dop2', 'Доп 2', { hidden: true }),
  column.text('dop3', 'Доп 3', { hidden: true }),
  column.text('dopn', 'Доп #', { hidden: true }),
]

/** Who looks after a lift or an intercom, and under which contract. */
export const careColumns = (desk: DeskName): column.Columns => [
  column.group('Закрепления', [
    column.reference('foreman', 'Прораб', { whenOpen: true, width: 100 }),
    assigned(desk, 'mechanic', 'Механик'),
  ]),
  column.group('Контракт', [
    column.reference('client', 'Заказчик', { width: 180 }),
    column.reference('agreement', 'Договор', { whenOpen: true, width: 180 }),
    column.organisation('mc', 'Тип', { whenOpen: true, otherwise: '' }),
  ]),
]
