/*
 * Describes the register of orders, leaving the list and the dialog to `register`. Columns and
 * fields are tied by name, as with `dat`, `num`, `title` and `comments`, so rename them on both
 * sides.
 */
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { attachedFiles, register } from './register.ts'

/**
 * Sorted by document date, latest first. `respon` is in the dialog but has no column.
 */
export default register({
  path: 'registers/decree',
  list: {
    id: 'sysDecree',
    sort: { dat: 'desc' },
    columns: [
      attachedFiles(),
      column.date('dat', 'Дата документа', { width: 150 }),
      column.text('num', 'Номер'),
      column.text('title', 'Краткое описание', { grows: true }),
      column.text('comments', 'Комментарий', { grows: true }),
    ],
  },
  entry: {
    id: 'FormRegQualityRecords',
    title: { add: 'Новый приказ', edit: 'Редактирование записи' },
    fields: [
      field.date('dat', 'Дата документа', { width: 6 }),
      field.text('num', 'Номер', { width: 6 }),
      field.text('title', 'Краткое описание'),
      field.lookup('respon', 'Ответственный'),
      field.area('comments', 'Комментарий'),
    ],
  },
  add: { hint: 'Добавить запись' },
  opensBy: ['menu'],
})
