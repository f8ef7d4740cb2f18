/*
 * Lists the absences of employees and edits them in a dialog. The add button, a double click and
 * the row menu all open the form, which names the grid as the place for saved rows. Both work from
 * one path, the grid from the /list below it.
 */
import { codeTable } from '#lib/data/codes.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { profilePage } from './employee.ts'

const path = 'system/users/vacation'

/**
 * The form's select and the grid's column read this one table, so a reason added here appears in
 * both. The select starts with 1.
 */
const reasons = codeTable({
  1: { label: 'Отпуск' },
  2: { label: 'Отпуск по уходу за ребенком' },
  3: { label: 'Отпуск за собственный счет' },
  4: { label: 'Учебный отпуск' },
  5: { label: 'Больничный лист' },
  6: { label: 'Больничный лист по беременности и родам' },
  7: { label: 'Иная причина' },
  8: { label: 'Мобилизация' },
})

/**
 * The grid is named through a function, since absences is declared below and can't be read while
 * this form is being built.
 */
const form = dialogForm({
  area: 'system',
  id: 'FormVacationEdit',
  title: { add: 'Добавление отпуска', edit: 'Редактирование отпуска' },
  path,
  // A record without an id is treated as not found and gives the missing text.
  reads: (record) => (record.id ? record : undefined),
  missing: 'Запись не найдена',
  fields: [
    field.staff('uid', 'Сотрудник', { d: { null: 0 }, required: true }),
    field.date('bstart', 'С', { width: 6, required: true }),
    field.date('bend', 'По', { width: 6, required: true }),
    field.select('reason', 'Причина', reasons, { value: 1 }),
    field.staff('zid', 'Совместитель', { d: { null: '-' } }),
    field.area('comment', 'Комментарий'),
    field.tick('in_fgis', 'Опубликовано во ФГИС ИЛ'),
  ],
  saved: { rows: () => absences },
})

export const absences: List = gridScreen({
  id: 'TTabVacation',
  path: `${path}/list`,
  sort: { bstart: 'desc' },
  columns: [
    column.id(),
    column.group('Сотрудник', [
      column.text('grp', 'Отдел'),
      column.text('uid_txt', 'ФИО', { width: 230 }),
      column.text('funct', 'Должность'),
    ]),
    column.group('Отсутствие', [
      column.date('bstart', 'С'),
      column.date('bend', 'По'),
      column.coded('reason', 'Причина', reasons, { width: 200 }),
      column.flag('in_fgis', 'ФГИС ИЛ', {
        width: 90,
        on: { label: 'Опубликовано', icon: 'fas fa-check', color: 'text-success' },
        off: { label: 'Не опубликовано', icon: 'fas fa-minus', color: 'text-danger' },
      }),
    ]),
    column.text('zid_txt', 'Совместитель', { width: 200 }),
    column.text('comment', 'Комментарий', { width: 200, hidden: true }),
  ],
  add: { hint: 'Добавить запись', open: () => form.open() },
  open: ({ id }) => form.open(id),
  byDoubleClick: true,
  // The menu may be asked for without a row; && then yields no entry instead of failing on row.id.
  // The profile link is disabled when the row has no uid, as there would be no profile to open.
  menu: (row) => [
    row && { name: 'Редактировать запись', icon: 'fas fa-pen', action: () => form.open(row.id) },
    row && {
      name: 'Открыть профиль сотрудника',
      icon: 'fas fa-user',
      href: profilePage(row.uid),
      disabled: !row.uid,
    },
  ],
})
