/*
 * Lists the manufacturers in a grid and opens the edit dialog from a row, its menu or the add
 * button. All three go through edit, which gives the dialog the grid's reload to run after a save.
 */
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { editManufacturer } from './form.ts'

/**
 * manufacturers is declared below; it is read only when edit runs, by which time the module has
 * been evaluated.
 */
const edit = (id: number | string) => editManufacturer(Number(id), { onSaved: manufacturers.reload })

export const manufacturers: List = gridScreen({
  id: 'TTabSystemFactoryLists',
  path: 'system/factory/list',
  columns: [
    column.id(),
    column.text('sname', 'Вн. название', { width: 200, grows: true }),
    column.text('fname', 'Полное название', { width: 250, grows: true }),
    column.text('altname', 'Вариации наименований', { width: 200 }),
    column.text('address', 'Адрес', { width: 250 }),
  ],
  open: ({ id }) => edit(id),
  add: { hint: 'Добавить завод', open: () => edit(0) },
  // An id of 0 stands for a new manufacturer, so a row without a positive id gets no edit entry.
  menu: (row) =>
    row && Number(row.id) > 0
      ? [{ name: 'Редактировать', icon: 'fas fa-pen', action: () => edit(row.id) }]
      : [],
})
