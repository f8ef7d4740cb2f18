/*
 * Joins a dialog form and a grid into one register, for whichever desk is passed in. The grid
 * opens the form to add or edit an office, and a save makes the form name the grid as what to
 * reload. The paths are built from the desk's name, and the address columns are the shared ones
 * with two of them replaced.
 */
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import type { DeskName } from '../desk.ts'
import { addressInput } from './address-form.ts'
import { addressColumns, comment } from './columns.ts'

/** An office has its own names for the two forms of its address. */
const ownFields: Record<string, (one: column.Column) => column.Column> = {
  // The keys are the shared columns' fields, the new columns carry the office's fields. Each
  // shared column is looked up once, so the `address` made from `short_address` isn't replaced in
  // turn.
  address: (one) => column.reference('full_address', one.heading, { whenOpen: true, width: one.width }),
  short_address: (one) => column.text('address', one.heading, { width: one.width }),
}

/** The register of a desk's local dispatch offices. */
export function officeRegister(desk: DeskName, ids: { list: string; form: string }): List {
  const form = dialogForm<{ address?: string; address_txt?: string }>({
    area: desk,
    id: ids.form,
    title: { add: 'Добавление ОДС', edit: 'Редактировать ОДС' },
    size: 'lg',
    path: `${desk}/ids`,
    // A reply without an `id` key gives no record. Otherwise the input starts with the address
    // text, and falls back to `address` when that text is missing or empty.
    reads: (office) =>
      'id' in office ? { ...office, address: office.address_txt || office.address } : undefined,
    fields: [
      field.text('ids', 'Название ОДС', { required: true, focus: true, width: 4 }),
      addressInput('Адрес ОДС', { placeholder: 'Адрес нахождения ОДС', width: 8, next: 'phone' }),
      field.phone('phone', 'Основной телефон', { width: 6 }),
      field.phone('phone2', 'Дополнительный телефон', { width: 6 }),
      field.text('viber', 'Viber ID', { width: 4 }),
      field.text('telegram', 'Telegram ID', { width: 4 }),
      field.text('icq', 'ICQ ID', { width: 4 }),
      field.text('comment', 'Комментарий', { maxLength: 255 }),
    ],
    more: { name: 'add_more' },
    saved: { reload: () => list },
  })

  // An id that isn't above zero opens nothing, because `form.open` without an id is the way to add
  // an office.
  const open = (id: unknown) => Number(id) > 0 && form.open(Number(id))

  // The form and the list refer to each other. The form does so inside a function, which must not
  // run before this constant is assigned.
  const list: List = gridScreen({
    id: ids.list,
    path: `${desk}/ids/list`,
    columns: [
      column.id(),
      column.text('ids', 'ОДС №', { width: 110 }),
      column.group(
        'Адрес',
        addressColumns().map((one) => ownFields[one.field]?.(one) ?? one),
      ),
      column.group('Телефон', [
        column.text('phone', 'Основной', { width: 150 }),
        column.text('phone2', 'Дополнительный', { width: 150 }),
      ]),
      comment,
    ],
    open: ({ id }) => open(id),
    add: { hint: 'Добавить ОДС', open: () => form.open() },
    // Without a row the first entry is undefined, and only adding an office is offered.
    menu: (row) => [
      row && {
        name: 'Открыть ОДС',
        icon: 'fas fa-circle-info',
        shortcut: 'Alt + O',
        action: () => open(row.id),
      },
      { name: 'Добавить ОДС', icon: 'fas fa-plus', action: () => form.open() },
      'separator',
    ],
  })
  return list
}
