/*
 * Lists the employees of one counterparty, whose id comes from the visit's `params`. Adding and
 * opening go through the employee dialog, and both pass the same `onSaved`, which has the list
 * fetch just the saved row. The screen and its menu share `add` and `open`, so a change to either
 * reaches both.
 */
import { codeTable } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import type { Reply, Row } from '#lib/server/request.ts'
import type { Visit } from '#lib/visit.ts'
import { adduser, edituser } from './editor.ts'

const statuses = codeTable({
  0: { label: 'Работает', icon: 'fas fa-check', color: 'text-success' },
  1: { label: 'Уволен', icon: 'fas fa-ban', color: 'text-danger' },
})

/**
 * `employees` is declared further down; that works because this runs only after a save, when the
 * module has long been evaluated.
 */
const onSaved = ({ id, action }: Reply) => employees.fetchRow(Number(id), action)
const add = ({ params }: Visit) => adduser(params.id!, { onSaved })
const open = ({ id }: Row) => edituser(Number(id), { onSaved })

/**
 * The sort puts those who work, status 0, before the dismissed, status 1, and within each the
 * higher ids first: of ids 4 and 7 with status 0 and id 9 with status 1, the order is 7, 4, 9.
 */
export const employees: List = gridScreen({
  id: 'TTabUsers',
  path: 'customers/users/list',
  // The same id that `add` gives to a new employee as `cid`.
  data: ({ params }) => ({ cid: params.id }),
  sort: { status: 'asc', id: 'desc' },
  columns: [
    column.coded('status', 'Статус', statuses, { show: 'icon', width: 50 }),
    column.id({ width: 35 }),
    column.text('funct', 'Должность', { width: 200 }),
    column.text('fullname', 'Фамилия Имя Отчество', { width: 200, grows: true }),
    column.text('login', 'Логин', { hidden: true }),
    column.text('phone', 'Телефон', { width: 150 }),
    column.text('email', 'Email', { width: 200 }),
    column.text('branch', 'Филиал', { width: 150 }),
    column.text('comment', 'Комментарий', { width: 200 }),
  ],
  add: { hint: 'Добавить сотрудника', access: 'customers/users/add', open: add },
  open,
  menu: (employee, visit) => [
    employee && {
      name: 'Открыть сотрудника',
      icon: 'fas fa-circle-info',
      shortcut: 'Alt + O',
      action: () => open(employee),
    },
    {
      name: 'Добавить сотрудника',
      icon: 'fas fa-plus',
      access: 'customers/users/add',
      action: () => add(visit),
    },
    'separator',
  ],
})
