/*
 * Describes the journal kept under `registers/qmsdocs` and leaves it to `register` to build the
 * grid and the dialog.
 */
import { codeTable } from '#lib/data/codes.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { asSign, register } from './register.ts'

/**
 * Shared by the grid column and the select of the dialog, so a state added here appears in both.
 * In the grid a code missing from this table shows no icon.
 */
const states = codeTable({
  0: { label: 'Еще не вступил', icon: 'fas fa-hourglass-half', color: 'text-info' },
  5: { label: 'Действует', icon: 'fas fa-check', color: 'text-success' },
  9: { label: 'Отменен', icon: 'fas fa-xmark', color: 'text-danger' },
})

/**
 * `value: 5` makes "Действует" the initial state in the dialog. `more` replaces the default delay
 * of 700 set by `register`, and an entry opens both by a click and from the menu.
 */
export default register({
  path: 'registers/qmsdocs',
  list: {
    id: 'QMSList',
    sort: { signdate: 'desc' },
    columns: [
      column.coded('press', 'Статус', states, asSign),
      column.text('dname', 'Наименование документа', { grows: true, width: 200 }),
      column.text('numb', 'Реквизиты', { grows: true }),
      column.date('signdate', 'Утвержден', { width: 110 }),
      column.date('startdate', 'Дата введения', { width: 125 }),
      column.text('comments', 'Комментарий', { grows: true }),
    ],
  },
  entry: {
    id: 'FormRegQMSDocsEdit',
    title: { add: 'Новый документ СМК', edit: 'Редактирование документа СМК' },
    fields: [
      field.text('dname', 'Наименование документа'),
      field.text('numb', 'Реквизиты', { width: 8 }),
      field.select('press', 'Статус', states, { width: 4, value: 5 }),
      field.date('signdate', 'Утвержден', { width: 6 }),
      field.date('startdate', 'Дата введения', { width: 6 }),
      field.text('comments', 'Комментарий'),
    ],
    more: { after: 0 },
  },
  add: { hint: 'Добавить документ' },
  opensBy: ['click', 'menu'],
})
