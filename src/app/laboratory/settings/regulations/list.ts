/*
 * Lists the sets of protocol parameters and adds new ones. Editing happens on a card page and not
 * in a dialog, so rows, the menu and the finished add dialog all lead to the address built by
 * `cardOf`.
 */
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import { area } from '../common.ts'

/**
 * Must keep the form of the `rk-:id` route, or these links would lead nowhere.
 */
const cardOf = (id: unknown) => `#/laboratory/settings/rk-${id}`

/**
 * Shared with the card's first tab, so a field added here appears in both the dialog and the card.
 */
export const regulationFields = [
  field.text('name', 'Название документа', { width: 8, required: 'checked' }),
  field.date('dsing', 'Действует с', { width: 4, value: field.today }),
  field.text('comment', 'Комментарий'),
]

const addForm = dialogForm({
  area,
  id: 'FormAddRK',
  title: 'Новые параметры протоколов (РК)',
  icon: 'fas fa-plus',
  path: 'laboratory/rk',
  fields: regulationFields,
  saved: { onlyWithId: true, goes: ({ id }) => cardOf(id) },
})

export const regulations = gridScreen({
  id: 'TQualityQuide',
  path: 'laboratory/rk/list',
  sort: { dsing: 'desc' },
  columns: [
    column.position(),
    column.id(),
    column.group('Параметры протоколов', [
      column.text('name', 'Название документа', { width: 350, grows: true }),
      column.date('dsing', 'Действует с', { width: 120 }),
    ]),
    column.text('comment', 'Комментарий', { width: 300 }),
  ],
  link: ({ id }) => cardOf(id),
  add: { hint: 'Добавить РК', access: 'laboratory/rk/add', open: () => addForm.open() },
  // Without a row there is nothing to link to, so the menu is empty.
  menu: (row) =>
    row ? [{ name: 'Редактировать', icon: 'fas fa-pen', href: cardOf(row.id) }, 'separator'] : [],
})
