/*
 * Sets up the register of counterparties as a grid screen that starts sorted by company name. A
 * row leads to the counterparty's own page, and a new one comes in either through the add dialog
 * or through the quick import by ИНН. The flag columns of the status group are made from `roles`,
 * so an entry added there also appears here as a column.
 */
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { flagColumn } from '../flags.ts'
import { counterpartyPage } from '../links.ts'
import { add } from './add.ts'
import { roles } from './counterparty.ts'
import { quickImport } from './quick-import.ts'

export const counterparties: List = gridScreen({
  id: 'TTabAllCustomers',
  path: 'customers/list',
  sort: { cname: 'asc' },
  columns: [
    column.id({ width: 35 }),
    column.text('cname', 'Название Компании', { width: 200, grows: true }),
    column.text('ogrn', 'ОГРН', { width: 140 }),
    column.text('inn', 'ИНН', { width: 120 }),
    column.group('Руководитель', [
      column.text('funct', 'Должность', { width: 120, grows: true }),
      column.text('fname', 'ФИО', { width: 220 }),
    ]),
    column.text('address', 'Юр.Адрес', { hidden: true, width: 200 }),
    column.text('phone', 'Телефон', { hidden: true, width: 150 }),
    column.text('email', 'Email', { hidden: true, width: 200 }),
    column.group(
      'Статус',
      // A group folds only when one of its columns stays.
      roles.map(([field, heading], index) => flagColumn(field, heading, { whenOpen: index > 0 })),
    ),
    flagColumn('track', 'Контроль'),
    column.text('comment', 'Комментарий', { hidden: true, width: 200 }),
  ],
  // The same address as in the menu's first entry, so both ways of opening a row end on one page.
  link: ({ id }) => counterpartyPage(id),
  add: { hint: 'Добавить заказчика', access: 'customers/add', open: () => add() },
  buttons: [
    {
      name: 'Быстрый импорт по ИНН',
      icon: 'fas fa-user-plus',
      access: 'customers/import',
      // The list hands over its own `reload`, so that an imported counterparty shows up in it.
      action: (list) => quickImport({ onSaved: list.reload }),
    },
  ],
  // Without a row the first entry is only a falsy value, and adding is what the menu still offers.
  menu: (row) => [
    row && {
      name: 'Открыть контрагента',
      icon: 'fas fa-circle-info',
      shortcut: 'Alt + O',
      href: counterpartyPage(row.id),
    },
    { name: 'Добавить контрагента', icon: 'fas fa-plus', access: 'customers/add', action: () => add() },
    'separator',
  ],
})
