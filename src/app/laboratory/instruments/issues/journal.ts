/*
 * Shows the journal of which holder an instrument was handed to and when it came back, as a grid,
 * together with the dialog that adds or edits one record. The grid opens the dialog with the row's
 * id, or without an id for a new record, and a save in the dialog updates the grid in turn. The
 * two constants therefore refer to each other, which works because each reference sits inside a
 * function that runs after the module has loaded.
 */
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { withId } from '../../settings/common.ts'
import { hint, inventoryColumn, namingColumns, readOnlyWithout } from '../common.ts'
import { measuring } from '../record.ts'
import { register } from '../register.ts'
import { holderFields } from './holders.ts'
import { quickFill } from './quick-fill.ts'

const path = `${measuring}/replace`

const day = { width: 6, placeholder: 'Дата передачи средства измерения' }

const issueForm = dialogForm({
  area: measuring,
  id: 'FormAddPlace',
  title: { add: 'Перемещение средства измерения', edit: 'Редактирование записи' },
  path,
  reads: withId,
  cancel: 'Закрыть',
  fields: [
    field.date('dplace', 'Дата передачи', { ...day, value: field.today, required: 'checked' }),
    field.date('eplace', 'Дата возврата', day),
    field.lookup('mid', 'Средство измерения', { path: hint, input: 'list', required: 'checked' }),
    ...holderFields,
  ],
  ready: (form) => readOnlyWithout(form, `${path}/edit`),
  saved: {
    rows: () => issueJournal,
    after(_, { isNew }) {
      // A new holder ends the earlier one's time.
      if (isNew) issueJournal.refresh()
      // The register has a place column of its own, so it is refreshed after an edit as well as
      // after an addition.
      register.refresh()
    },
  },
})

export const issueJournal: List = gridScreen({
  id: 'TTabPlaceList',
  path: `${path}/list`,
  sort: { dplace: 'desc' },
  columns: [
    column.position(),
    column.id(),
    inventoryColumn(),
    column.text('name', 'Тип', { hidden: true }),
    ...namingColumns(),
    column.text('place', 'Место нахождения', { width: 200 }),
    column.group('Дата', [column.date('dplace', 'Передачи'), column.date('eplace', 'Возврата')]),
    column.text('comment', 'Комментарий'),
  ],
  open: ({ id }) => issueForm.open(id),
  add: { hint: 'Добавить запись', access: `${path}/add`, open: () => issueForm.open() },
  buttons: [
    {
      name: 'Быстрое заполнение',
      icon: 'fas fa-wand-magic-sparkles',
      access: `${path}/auto`,
      // The list's reload is handed over as the callback for the end of the job, which can come
      // after the dialog is gone.
      action: (list) => quickFill(list.reload),
    },
  ],
  // Without a row the edit item gives way to a falsy entry.
  menu: (row) => [row && { name: 'Редактировать', icon: 'fas fa-pen', action: () => issueForm.open(row.id) }],
})
