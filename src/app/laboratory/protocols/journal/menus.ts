import { tell } from '../../../../lib/dialog/question.ts'
import { rowsAction } from '../../../../lib/grid/rows-action.ts'
import type { ListButton, ListEntry, ListFace, ListItem } from '../../../../lib/grid/screen.ts'
import { counterpartyPage } from '../../../system/customers/public.ts'
import { requestPage } from '../../requests/request.ts'
import { presets } from './filters.ts'
import { type JournalRow, protocolPage } from './row.ts'
import { approve, revision, to_approve } from './statuses.ts'

const mostWindows = 40

const openWindow = (row: JournalRow) => window.open(protocolPage(row), '_blank')

const openInWindows = rowsAction<JournalRow>({
  name: 'Открыть в новом окне',
  icon: 'fas fa-arrow-up-right-from-square',
  open(rows) {
    if (rows.length > mostWindows) tell('error', 'Ошибка!', 'Открыть можно до 40 протоколов одновременно')
    else rows.forEach(openWindow)
  },
})

export const buttons: ListButton<JournalRow>[] = [
  {
    name: 'Меню',
    place: 'right',
    subMenu: [to_approve, approve, 'separator', { ...revision, name: 'Вернуть на дороботку' }],
  },
  {
    name: 'Показывать',
    place: 'right',
    subMenu: presets.map(([name, filter]) => ({ name, action: (list) => list.setFilter(filter) })),
  },
]

export function rowMenu(row: JournalRow | undefined, list: ListFace<JournalRow>): ListEntry<JournalRow>[] {
  const { length } = list.selected()
  return ['selectAll', length > 0 && ofSelected(length), 'separator', row && ofRow(row), 'separator']
}

const ofSelected = (count: number): ListItem<JournalRow> => ({
  name: 'Выделенные',
  icon: 'fas fa-list-check',
  subMenu: [
    { name: 'Статус', icon: 'fas fa-flag', subMenu: [to_approve, approve, revision] },
    count > 1 && openInWindows,
  ],
})

const ofRow = (row: JournalRow): ListItem<JournalRow> => ({
  name: 'Протокол',
  icon: 'far fa-file-lines',
  subMenu: [
    openInWindows.on(row, 'В новом окне'),
    'separator',
    { name: 'Заявка', href: requestPage(Number(row.rid)) },
    { name: 'Карточка заявителя', href: counterpartyPage(row.rcid) },
    'separator',
    Number(row.scid) > 0 && { name: 'Карточка спец.организации', href: counterpartyPage(row.scid) },
    Number(row.owner) > 0 && { name: 'Карточка владельца', href: counterpartyPage(row.owner) },
  ],
})
