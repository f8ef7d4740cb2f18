/*
 * Puts the journal's actions into its toolbar and its context menu. The toolbar has printing, a
 * menu of bulk actions and the filter presets. The context menu is built anew for the row and the
 * selection it is opened on, with one submenu for the selected rows and one for the row itself.
 * The actions come from other modules; here they are only arranged and in places renamed.
 */
import { counterpartyPage } from '#app/system/customers/public.ts'
import type { ListButton, ListEntry, ListFace, ListItem } from '#lib/grid/screen.ts'
import { requestPage } from '../../requests/request.ts'
import {
  drafts,
  notes,
  openInWindows,
  openList,
  print,
  report,
  scanPackage,
  scans,
  signProtFL,
} from './actions/actions.ts'
import { approve, revision, to_approve } from './actions/statuses.ts'
import { presets } from './filters.ts'
import type { JournalRow } from './row.ts'

/**
 * Spreading an action changes its caption here without touching the shared object, so `revision`
 * keeps its own name in the context menu.
 */
export const buttons: ListButton<JournalRow>[] = [
  { ...print, label: print.name, place: 'right' },
  {
    name: 'Меню',
    place: 'right',
    subMenu: [
      to_approve,
      approve,
      'separator',
      scans('p', 'Скачать сканы протоколов'),
      scans('a', 'Скачать сканы актов'),
      openList,
      notes('Получить заметки'),
      report,
      { ...revision, name: 'Вернуть на дороботку' },
      scanPackage,
      drafts,
    ],
  },
  {
    name: 'Показывать',
    place: 'right',
    subMenu: presets.map(([name, filter]) => ({
      name,
      action(list) {
        // The selection is dropped before the filter changes, so that rows chosen under the former
        // filter don't stay selected for the next action.
        list.deselect()
        list.setFilter(filter)
      },
    })),
  },
]

/**
 * An entry that doesn't apply is given as false or undefined in its place: the selection's submenu
 * when nothing is selected, the row's when the menu was opened without a row.
 */
export function rowMenu(row: JournalRow | undefined, list: ListFace<JournalRow>): ListEntry<JournalRow>[] {
  const { length } = list.selected()
  return [
    'selectAll',
    length > 0 && ofSelected(length),
    'separator',
    row && ofRow(row),
    scanPackage,
    'separator',
  ]
}

const ofSelected = (count: number): ListItem<JournalRow> => ({
  name: 'Выделенные',
  icon: 'fas fa-list-check',
  subMenu: [
    print,
    { name: 'Статус', icon: 'fas fa-flag', subMenu: [to_approve, approve, revision] },
    {
      name: 'Скачать',
      icon: 'fas fa-download',
      subMenu: [scans('p', 'Сканы протоколов'), scans('a', 'Сканы актов'), notes('Заметки')],
    },
    openList,
    count > 1 && openInWindows,
  ],
})

/**
 * The cards of the service organisation and the owner appear only for a positive id: "0" and an
 * empty text become 0, a missing value becomes NaN, and all of them fail the comparison.
 */
const ofRow = (row: JournalRow): ListItem<JournalRow> => ({
  name: 'Протокол',
  icon: 'far fa-file-lines',
  subMenu: [
    openInWindows.on(row, 'В новом окне'),
    signProtFL(row),
    'separator',
    { name: 'Заявка', href: requestPage(Number(row.rid)) },
    { name: 'Карточка заявителя', href: counterpartyPage(row.rcid) },
    'separator',
    Number(row.scid) > 0 && { name: 'Карточка спец.организации', href: counterpartyPage(row.scid) },
    Number(row.owner) > 0 && { name: 'Карточка владельца', href: counterpartyPage(row.owner) },
  ],
})
