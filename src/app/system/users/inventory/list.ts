/*
 * Builds the inventory grid, where texts, dates, the price and the holder have editors in their
 * cells, while opening a row, the add button and the row menu lead to the full item form. Rows
 * that the form saved come back into the grid through openItem. Ticked rows go by id to the form
 * of the transfer act.
 */
import { html } from 'lit-html'
import * as column from '#lib/grid/columns.ts'
import { rowsAction } from '#lib/grid/rows-action.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { userPicture } from '#lib/server/files/picture.ts'
import { users } from '../employee.ts'
import { funds, holderOf, inStock, itemForm, itemTypes, prices, printAct } from './dialogs.ts'

/**
 * Without an id it passes 0, as the add button needs for a new item. inventory is declared further
 * down, which works because the callback runs only after a save; a reply without rows hands over
 * an empty list.
 */
const openItem = (id: number | string = 0) =>
  itemForm.open(id, { onSaved: ({ rows = [] }) => inventory.take(rows) })

/**
 * The options come last, so a column can replace the plain editor set here.
 */
const text = (name: string, heading: string, options: column.ColumnOptions) =>
  column.text(name, heading, { edit: column.plain, ...options })

const date = (name: string, heading: string, options: column.ColumnOptions = {}) =>
  column.date(name, heading, { width: 100, edit: column.typed('date'), ...options })

const photo = (file: unknown) =>
  file
    ? html`<img class="grid-picture" src=${userPicture(80, String(file))} alt="" loading="lazy" />`
    : html`<i class="fas fa-box-open fa-2x text-secondary opacity-50" role="img" aria-label="Без фото"></i>`

const transferAct = rowsAction({
  name: 'Печать акта передачи',
  icon: 'fas fa-print',
  none: { title: 'Не выбраны записи', text: 'Укажите записи, которые нужно направить в акт передачи' },
  open: (rows) => printAct(rows.map(({ id }) => id)),
})

export const inventory: List = gridScreen({
  id: 'TTabSFunds',
  path: `${funds}/list`,
  edit: `${funds}/edit`,
  groupEdit: true,
  sort: { id: 'desc' },
  rowHeight: 65,
  select: 'many',
  columns: [
    column.tickBox(),
    column.id({ width: 35 }),
    column.text('photo', 'Фото', {
      width: 75,
      filter: 'none',
      text: () => '',
      // row.photo is only a file name; the picture is drawn from it, or a box icon when there is
      // none.
      cell: (row) => photo(row.photo),
    }),
    column.coded('ftype', 'Тип', itemTypes, { width: 140 }),
    text('fname', 'Наименование', { width: 200 }),
    text('manufacture', 'Производитель', { width: 200, hidden: true }),
    text('fmodel', 'Модель', { width: 200, hidden: true }),
    column.group('Покупка', [
      date('dbuy', 'Дата покупки'),
      column.organisation('compbuy', 'Компания', { width: 100 }),
      text('fshop', 'Поставщик', { width: 200, whenOpen: true }),
      column.money('fprice', 'Цена', { width: 100, whenOpen: true, edit: column.typed('number', prices) }),
    ]),
    column.group('Ответственный', [
      column.reference('touser', 'Ответственный', {
        width: 150,
        text: holderOf,
        edit: column.serverSelect(`${users}/helper`, {
          // Passes the label that holderOf shows for touser 0, so the choice and the cell use the
          // same words.
          params: () => ({ input: 'userslist', null: inStock }),
        }),
      }),
      date('dtouser', 'Дата передачи', { whenOpen: true }),
      text('tousercomment', 'Комментарий о передаче', { width: 200, whenOpen: true }),
    ]),
    text('snum', 'Серийный #', { width: 150 }),
    column.group('Доп. информация', [
      text('fp1', 'Доп. поле 1', { width: 100 }),
      text('fp2', 'Доп. поле 2', { width: 100, whenOpen: true }),
      text('fp3', 'Доп. поле 3', { width: 100, whenOpen: true }),
    ]),
  ],
  open: ({ id }) => openItem(id),
  add: { hint: 'Добавить инвентарь', open: () => openItem() },
  buttons: [{ name: 'Меню', place: 'right', subMenu: [transferAct] }],
  // Without a row both entries come out falsy. Both open the same form, which has a section for
  // the transfer.
  menu: (row) => [
    row && { name: 'Редактировать', icon: 'fas fa-pen', action: () => openItem(row.id) },
    row && { name: 'Передать', icon: 'fas fa-people-arrows', action: () => openItem(row.id) },
  ],
})
