/*
 * Sets up the grid of assessment tasks with its columns, filters, bulk actions and row menu. It
 * starts with the tasks in work, unless a link asks for another filter.
 */
import { contractPage, counterpartyPage } from '#app/system/customers/public.ts'
import { gridScreen, type List, type ListButton, type ListItem } from '#lib/grid/screen.ts'
import { requestPage, requestsPath } from '../requests/request.ts'
import { newProts, qrList, showOnMap } from './actions.ts'
import { taskColumns } from './columns.ts'
import { inWork, isInWork, linkFilter, type Task } from './task.ts'

const tasks: List<Task> = gridScreen<Task>({
  id: 'RequestsTask',
  path: `${requestsPath}/tasks/list`,
  edit: `${requestsPath}/tasks/edit`,
  groupEdit: true,
  select: 'many',
  sort: { mtn: 'asc', plandat: 'asc' },
  filter: () => inWork,
  // Gives undefined unless the link has the action `filter`.
  askedFilter: ({ params }) => linkFilter(params),
  columns: taskColumns,
  // Built in a function because `scopeButton` reads `tasks`, which doesn't exist yet while the
  // grid is being made.
  buttons: () => [
    { id: 'RTSfiltr2', name: 'Меню', place: 'right', subMenu: [newProts, showOnMap, qrList] },
    scopeButton(),
  ],
  // Without a task under the menu the links and their separator drop out.
  menu: (task) => ['selectAll', 'separator', task && links(task), task && 'separator'],
})

export default tasks

/**
 * The label follows the statuses in the current filter: any set other than that of `inWork` reads
 * as showing all. Choosing to show all also clears the filters on other columns.
 */
const scopeButton = (): ListButton<Task> => ({
  id: 'RTSfiltr',
  name: isInWork(tasks.filter()) ? 'В работе' : 'Показать все',
  tooltip: 'Какие задания показывать',
  place: 'right',
  subMenu: [
    { name: 'В работе', action: (list) => list.setFilter(inWork) },
    { name: 'Показать все', action: (list) => list.setFilter({}) },
  ],
})

/**
 * Companies get a link only with an id above 0, so a missing one leaves no dead entry.
 */
const links = ({ rid, raid, rcid, scid, owner }: Task): ListItem<Task> => ({
  name: 'Заявка',
  icon: 'far fa-file',
  subMenu: [
    { name: 'Заявка', href: requestPage(rid) },
    { name: 'Договор', href: contractPage(raid) },
    { name: 'Заявитель', href: counterpartyPage(rcid) },
    'separator',
    Number(scid) > 0 && { name: 'Карточка спец.организации', href: counterpartyPage(scid) },
    Number(owner) > 0 && { name: 'Карточка владельца', href: counterpartyPage(owner) },
  ],
})
