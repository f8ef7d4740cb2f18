/*
 * Lists departments and edits them in a dialog; the row menu also leads to the page where a
 * department's rights are set.
 */
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { rightsPage } from './employee.ts'

const path = 'system/departments'

/**
 * Names the grid for a reload after a save. The function puts off reading departments, which is
 * declared below and has no value yet at this point.
 */
const form = dialogForm({
  area: 'system',
  id: 'FormAddDepartment',
  title: { add: 'Добавление отдела', edit: 'Редактирование отдела' },
  path,
  // Gives undefined for a reply without an id, so that it isn't taken for an existing department.
  reads: (record) => (record.id ? record : undefined),
  fields: [
    field.text('name', 'Название отдела', { required: true }),
    field.departments('idp', 'Подчиняется отделу', { clearable: true }),
    field.area('comment', 'Комментарий'),
  ],
  saved: { reload: () => departments },
})

export const departments: List = gridScreen({
  id: 'TTabSDepartments',
  path: `${path}/list`,
  columns: [
    column.id(),
    column.text('name', 'Название отдела', { width: 200, grows: true }),
    column.text('idp_txt', 'Подчиняется отделу', { width: 200, grows: true }),
    column.text('comment', 'Комментарий', { width: 200, grows: true }),
  ],
  add: { hint: 'Добавить отдел', open: () => form.open() },
  // row can be absent, and && then keeps row.id from being read.
  menu: (row) => [
    row && { name: 'Редактировать отдел', icon: 'fas fa-pen', action: () => form.open(row.id) },
    row && { name: 'Настройка прав', icon: 'fas fa-user-lock', href: rightsPage('d', row.id) },
  ],
})
