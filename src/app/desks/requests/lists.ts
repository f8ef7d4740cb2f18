/*
 * Builds a desk's four request lists from one shared grid definition and offers them as tabs, as a
 * list within an address page, and for refreshing after a save. The kind of list decides the
 * columns and the request sent. The list of open requests gets the add and search buttons, the
 * address menu and the live updates on top.
 */
import { type GridScreen, gridScreen, type List } from '#lib/grid/screen.ts'
import type { Tab } from '#lib/page/tabs.ts'
import { accessKey, type DeskDefinition, type ListKind, type OpenCard, requestsPath } from '../desk.ts'
import type { DeskRequest } from './record.ts'

interface Dialogs {
  add(): unknown
  readdress(id: number | string): unknown
  edit: OpenCard
  /** The search by number. */
  nSearch(): unknown
}

/**
 * The ids and params here belong to the tabs of the page; the ids sent to the server come from the
 * desk's own definition.
 */
const tabs: Record<ListKind, { id: string; title: string; param?: string }> = {
  work: { id: 'list-inWork', title: 'Текущие', param: 'work' },
  plane: { id: 'list-inPlane', title: 'Плановые', param: 'plane' },
  finished: { id: 'list-finished', title: 'Выполненные' },
  all: { id: 'list-allRequests', title: 'Все' },
}

export const addButton = (open: () => unknown, access?: string) => ({
  label: 'заявка',
  hint: 'Добавить заявку',
  access,
  // The wrapper drops whatever arguments the button's handler gets, so an opener with an optional
  // parameter can't take them for data.
  open: () => open(),
})

/** The request lists of a desk. Only that of the open requests follows pushes. */
export function requestLists(desk: DeskDefinition, { add, readdress, edit, nSearch }: Dialogs) {
  const { ids, pushes, columns, rowClasses, buttons = [], opensInTableMode } = desk.lists

  const ofOpenRequests: Partial<GridScreen<DeskRequest>> = {
    add: addButton(add, accessKey(desk, 'add')),
    buttons: [
      ...buttons,
      {
        name: 'Поиск заявки по номеру',
        icon: 'fas fa-search',
        place: 'right',
        access: accessKey(desk, 'searchByNum'),
        action: () => nSearch(),
      },
    ],
    // The menu may be asked for without a row, and then the item is falsy instead of failing on
    // row.id.
    menu: (row) => [row && { name: 'Изменить адрес', icon: 'fas fa-pen', action: () => readdress(row.id) }],
    live: { ...pushes, gone: ({ enddat }) => Boolean(enddat) },
  }

  const listOf = (kind: ListKind, id: string): List<DeskRequest> =>
    gridScreen<DeskRequest>({
      id,
      path: requestsPath(desk, 'list'),
      data: () => ({ tab: id }),
      columns: () => columns(kind),
      sort: { id: 'desc' },
      rowClasses,
      // Rows without a positive id open nothing. The list's id goes along to the card as its
      // second argument.
      open: (row) => Number(row.id) > 0 && edit(row.id, id),
      opensInTableMode,
      groupEdit: true,
      // Must stand before the spread below: the list of open requests replaces this empty menu
      // with its own, while for other kinds the spread adds nothing.
      menu: () => [],
      ...(kind === 'work' && ofOpenRequests),
    })

  const lists = {
    work: listOf('work', ids.work),
    plane: ids.plane ? listOf('plane', ids.plane) : undefined,
    finished: listOf('finished', ids.finished),
    all: listOf('all', ids.all),
  }

  return {
    tab(kind: ListKind, title: Tab['title'] = tabs[kind].title): Tab {
      const { id, param } = tabs[kind]
      // A desk without planned requests has no such list, so asking for the "plane" tab there
      // would fail; check ids.plane first.
      return lists[kind]!.tab(title, { id, param })
    },

    // The filter goes under the name of the desk's first place level. District and address are
    // hidden because they would be the same in each row.
    onAddress: (id: number) =>
      lists.all.within({ data: { [desk.place.levels[0]!.name]: id }, hide: ['citydist', 'address_txt'] }),

    /** Shows what was saved. The list of the open requests is kept current by pushes instead. */
    refresh(): void {
      for (const list of [lists.plane, lists.finished, lists.all]) list?.refresh()
    },
  }
}
