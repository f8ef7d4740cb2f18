/*
 * Joins four separately built screens as tabs of one page: employees, departments, absences and
 * inventory, each with its own id and param. The styles load along with it.
 */
import type { Page } from '#lib/page/page.ts'
import { absences } from './absences.ts'
import { departments } from './departments.ts'
import { inventory } from './inventory/list.ts'
import { staff } from './staff/list.ts'
import './users.css'

export default {
  tabs: [
    staff.tab('Сотрудники', { id: 'list-tusers', param: 'users' }),
    departments.tab('Отделы', { id: 'list-tdepartments', param: 'departments' }),
    absences.tab('Отсутствия', { id: 'list-tvacation', param: 'vacation' }),
    inventory.tab('Инвентарь', { id: 'list-tfunds', param: 'funds' }),
  ],
} satisfies Page
