/*
 * Builds the grid that different kinds of billing documents share, from the parts in which a kind
 * differs. Its menu joins two groups of items: those for the ticked rows and those for the row it
 * was opened on. Both draw on the same `remake` and `remove` actions, which can be made with
 * `listAction`. Rows without a positive id are kept out of opening, of the row's own items and of
 * the bulk actions.
 */
import * as column from '#lib/grid/columns.ts'
import { type RowsAction, rowsAction } from '#lib/grid/rows-action.ts'
import { type GridScreen, gridScreen, type List, type ListItem } from '#lib/grid/screen.ts'
import { longWork, post, type Row } from '#lib/server/request.ts'
import type { PopupItem } from '#lib/widgets/popup-menu.ts'
import { status } from '../contracts/register.ts'
import { subMenu, subMenuSelect } from '../exchange/menus.ts'
import { followAccount, followInRows, statusColumn } from '../exchange/state.ts'
import { contractPage, counterpartyPage } from '../links.ts'
import { type BillingRow, type DocumentKind, downloadItems } from './documents.ts'

/** What the list of acts and that of invoices don't have in common. */
interface DocumentList extends Pick<GridScreen<BillingRow>, 'id' | 'buttons' | 'started'> {
  kind: DocumentKind
  /** With a capital: it heads the document's own columns. */
  noun: string
  /** The fields of its number and its date. */
  number: string
  date: string
  /** Its own columns before the exchange status, and after the total. */
  firstColumns: column.Column<BillingRow>[]
  lastColumns?: column.Column<BillingRow>[]
  /** Those of them in which a double click opens the document. */
  opensFrom?: string[]
  /**
   * Reached from the grid with stored rows only, and from the row's menu item.
   */
  open(id: Row['id']): unknown
  /** From how many selected rows the menu offers to act on them. */
  selectionFrom: number
  selectionDownloads(ids: Row['id'][]): PopupItem[]
  /**
   * Where a kind leaves it out, both menus get `undefined` in its place, not an item.
   */
  remake?: RowsAction<BillingRow>
  remove: RowsAction<BillingRow>
}

/**
 * An id of 0, a negative one or one that isn't a number fails the test, as a comparison with NaN
 * is false.
 */
const isStored = ({ id }: Row) => Number(id) > 0

const tickBoxColumn = '0'

export function documentList(own: DocumentList): List<BillingRow> {
  const { path, type } = own.kind
  return gridScreen<BillingRow>({
    id: own.id,
    path: `${path}/list`,
    edit: `${path}/edit`,
    groupEdit: true,
    select: 'many',
    sort: { [own.date]: 'desc' },
    columns: () => [
      column.id(),
      column.tickBox(),
      column.group('Контрагент', [
        column.text('cname', 'Название Компании', { width: 170, grows: true }),
        column.text('ogrn', 'ОГРН', { whenOpen: true }),
        column.text('inn', 'ИНН', { whenOpen: true }),
      ]),
      column.group(own.noun, [
        ...own.firstColumns,
        statusColumn(type),
        column.text(own.number, 'Номер', { width: 85, edit: column.typed('text') }),
        column.date(own.date, 'Дата', { edit: column.typed('date') }),
        column.quantity('c_list', 'Кол-во', { width: 70 }),
        column.money('i_price', 'Сумма', { width: 95 }),
        ...(own.lastColumns ?? []),
      ]),
      column.group('Договор', [
        column.text('cnum', '№', { width: 105 }),
        column.date('dsing', 'от'),
        column.date('dstart', 'С', { whenOpen: true }),
        column.date('dend', 'По', { whenOpen: true }),
        { ...status, whenOpen: true },
      ]),
      column.text('comment', 'Комментарий', { grows: true }),
    ],
    // Gives `false` for a row that isn't stored, and its dialog isn't opened.
    open: (row) => isStored(row) && own.open(row.id),
    byDoubleClick: true,
    opensFrom: [tickBoxColumn, 'cname', 'ogrn', 'inn', 'c_list', 'i_price', ...(own.opensFrom ?? [])],
    buttons: own.buttons,
    // The menu can be asked for without a row; then just the selection's items are offered. The
    // separator is added only after some items, so an empty menu doesn't start with one.
    menu(row, _visit, list) {
      const items = [
        ...selectionItem(own, list.selected()),
        ...(row && isStored(row) ? rowItems(own, row) : []),
      ]
      return items.length ? [...items, 'separator'] : []
    },
    // Follows the exchange account and the rows' exchange status for the length of the visit, then
    // runs the kind's own start, which for invoices is `takeStatements`.
    started(list, visit) {
      followAccount(list, visit)
      followInRows(type, list, visit)
      own.started?.(list, visit)
    },
  })
}

/**
 * Narrows a list to one counterparty by sending its `cid`, and hides the columns that would say
 * the same in each row.
 */
export const ofCounterparty = (list: List<BillingRow>, cid: number) =>
  list.within({ data: { cid }, hide: ['cname', 'ogrn', 'inn'] })

/** One question with the count, then one request with all ids. */
export const listAction = (path: string, name: string, icon: string, question: string) =>
  rowsAction<BillingRow>({
    name,
    icon,
    access: path,
    takes: isStored,
    // With three rows the title of the invoices' question ends in "(3 шт.)". The answer is marked
    // as dangerous by the path alone, so a new deleting action needs a path that ends in
    // `/delete`.
    ask: ({ length }) => ({
      icon: 'question',
      title: `${question} (${length} шт.)`,
      yes: 'Да',
      no: 'Нет',
      danger: path.endsWith('/delete'),
    }),
    // Marked as a change and sent with the settings for long work, since one request carries all
    // the ids.
    all: (rows) => post(path, { list: rows.map(({ id }) => id) }, { ...longWork, isChange: true }),
  })

export const downloadMenu = (items: PopupItem[]): PopupItem => ({
  name: 'Скачать',
  icon: 'fas fa-download',
  subMenu: items,
})

/**
 * Gives a list, not an item, so that callers can spread it and an empty submenu leaves no trace.
 */
const exchangeMenu = (items: PopupItem[]): PopupItem[] =>
  items.length ? [{ name: 'ЭДО', icon: 'fas fa-file-signature', subMenu: items }] : []

/**
 * The threshold and the number in the heading count all ticked rows, while the downloads and the
 * exchange get the stored ones. With no stored row among them there is nothing to act on, so
 * nothing is offered, whatever the threshold.
 */
function selectionItem(own: DocumentList, selected: BillingRow[]): ListItem<BillingRow>[] {
  const rows = selected.filter(isStored)
  if (selected.length < own.selectionFrom || !rows.length) return []
  const items = [
    ...own.selectionDownloads(rows.map(({ id }) => id)),
    own.remake,
    own.remove,
    ...exchangeMenu(subMenuSelect(own.kind.type, rows)),
  ]
  return [{ name: `Выделенные (${selected.length})`, icon: 'far fa-square-check', subMenu: items }]
}

/**
 * Uses the actions of the selection for a single row by `on(row)`. The noun is lowered for the
 * name of the removal: 'Счет' gives "Удалить счет".
 */
const rowItems = ({ kind, noun, open, remake, remove }: DocumentList, row: BillingRow) => [
  { name: 'Подробнее', icon: 'fas fa-circle-info', action: () => open(row.id) },
  downloadMenu(downloadItems(kind, [row.id], noun)),
  remake?.on(row),
  {
    name: 'Открыть',
    icon: 'far fa-folder-open',
    subMenu: [
      { name: 'Контрагента', icon: 'fas fa-briefcase', href: counterpartyPage(row.cid) },
      { name: 'Договор', icon: 'fas fa-file-contract', href: contractPage(row.aid) },
    ],
  },
  remove.on(row, `Удалить ${noun.toLowerCase()}`),
  ...exchangeMenu(subMenu(kind.type, row)),
]
