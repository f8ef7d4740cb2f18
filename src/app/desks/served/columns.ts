import './served.css'
import * as column from '#lib/grid/columns.ts'
import { servedAddress } from '../columns.ts'
import type { DeskName } from '../desk.ts'

const addressWidths: Record<string, number> = {
  city: 120,
  citydist: 120,
  address: 300,
  short_address: 230,
  street: 180,
  house: 70,
}

export const addressColumns = (options: column.ColumnOptions = {}) =>
  servedAddress(options).map((one) => ({ ...one, width: addressWidths[one.field] }))

/** A list of one address does without it. */
export const addressGroup = (hidden = false) => column.group('Адрес', addressColumns({ hidden }))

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
