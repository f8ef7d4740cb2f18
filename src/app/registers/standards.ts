/*
 * Describes the register of standards: the grid, the form and the button that adds a document are
 * passed to `register`, whose result is the page. The `states` table serves both the status column
 * and the status select, so the two can't drift apart. The form also has a lookup for the document
 * that this one replaces, which the grid doesn't show.
 */
import { codeTable } from '#lib/data/codes.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { asSign, register } from './register.ts'

/**
 * The keys are the codes of `tme`. The form presets 1, so a renumbering here must be matched
 * there.
 */
const states = codeTable({
  0: { label: 'Отменен', icon: 'fas fa-xmark', color: 'text-danger' },
  1: { label: 'Действует', icon: 'fas fa-check', color: 'text-success' },
})

/**
 * `pid` is clearable, since a standard need not replace another. `locat` is picked from
 * departments in the form and shown as a reference in the grid.
 */
export default register({
  path: 'registers/standards',
  list: {
    id: 'StandardsList',
    columns: [
      column.coded('tme', 'Статус', states, asSign),
      column.text('sname', 'Обозначение НД', { width: 205 }),
      column.text('fname', 'Наименование НД', { grows: true, width: 250 }),
      column.date('fdat', 'Срок действия', { width: 125 }),
      column.group('Изменения', [column.text('ednum', '#', { width: 60 }), column.date('eddat', 'от')]),
      column.group('Копии', [
        column.text('scopy', 'Всего', { width: 80 }),
        column.text('ucopy', 'Учтенных', { width: 95 }),
        column.reference('locat', 'Местонахождение', { width: 200 }),
      ]),
      column.text('comments', 'Комментарий'),
    ],
  },
  entry: {
    id: 'FormRegStandardEdit',
    title: { add: 'Новый НД', edit: 'Редактирование НД' },
    icon: { add: 'fas fa-plus', edit: 'fas fa-pen-to-square' },
    size: 'lg',
    fields: [
      field.text('sname', 'Обозначение НД', { width: 5 }),
      field.select('tme', 'Статус', states, { width: 3, value: 1 }),
      field.date('fdat', 'Срок действия', { width: 4 }),
      field.area('fname', 'Наименование НД'),
      field.lookup('pid', 'Взамен', { clearable: true }),
      field.text('ednum', 'Изменение №', { width: 6 }),
      field.date('eddat', 'от', { width: 6 }),
      field.text('scopy', 'Копий всего', { width: 3 }),
      field.text('ucopy', 'Учтенных', { width: 3 }),
      field.departments('locat', 'Местонахождение', { width: 6 }),
      field.text('comments', 'Комментарий'),
    ],
    more: { after: 0 },
  },
  add: { hint: 'Добавить документ' },
  opensBy: ['click'],
})
