/*
 * Describes the journal kept under `registers/quality_records`; `register` turns the description
 * into a grid and a dialog.
 */
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { attachedFiles, register } from './register.ts'

/**
 * Entries open from the menu only, so a click on a row gets no handler. `respon` can be edited in
 * the dialog but has no column. Attachments are not listed among the fields because `register`
 * adds them itself.
 */
export default register({
  path: 'registers/quality_records',
  list: {
    id: 'sysQualityRecords',
    sort: { dat: 'desc' },
    columns: [
      attachedFiles(),
      column.date('dat', 'Дата документа', { width: 150 }),
      column.text('title', 'Наименование документа', { grows: true }),
      column.text('vrs', 'Версия', { width: 90 }),
      column.text('description', 'Описание', { grows: true }),
      column.text('comments', 'Комментарий', { grows: true }),
    ],
  },
  entry: {
    id: 'FormRegQualityRecords',
    title: { add: 'Новая запись', edit: 'Редактирование записи' },
    fields: [
      field.date('dat', 'Дата документа', { width: 6 }),
      field.text('vrs', 'Версия', { width: 6 }),
      field.text('title', 'Наименование документа'),
      field.area('description', 'Описание'),
      field.lookup('respon', 'Ответственный'),
      field.text('comments', 'Комментарий'),
    ],
  },
  add: { hint: 'Добавить запись' },
  opensBy: ['menu'],
})
