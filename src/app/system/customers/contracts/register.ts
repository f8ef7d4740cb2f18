/*
 * Defines two contract grids over one shared base: the register of all contracts, and the list
 * that belongs to a single counterparty. Both spread `register` for the path, sorting, selection
 * and row menu, then bring their own columns built from the same column groups. The row menu
 * changes a contract in two ways: through the editor dialog, after which just that row is fetched
 * again, or by posting one flag, after which the list is reloaded.
 */
import { codeIcon } from '#lib/data/codes.ts'
import { contractKinds } from '#lib/data/contracts.ts'
import * as column from '#lib/grid/columns.ts'
import { type GridScreen, gridScreen, type ListItem } from '#lib/grid/screen.ts'
import { post, type Row } from '#lib/server/request.ts'
import { followInRows } from '../exchange/state.ts'
import { flagColumn } from '../flags.ts'
import { contractPage } from '../links.ts'
import { contractsPath, flags, statuses } from './contract.ts'
import { addContract, editContract } from './editor.ts'

const unknownStatus = { label: 'Не известный статус', icon: 'fas fa-question', color: 'text-danger' }

/**
 * A code missing from `statuses` gets the unknown status, so the icon and the tooltip both have an
 * object to read from.
 */
const statusOf = ({ sts }: Row) => statuses.get(sts) ?? unknownStatus

export const status = column.coded('sts', 'Статус', statuses, {
  show: 'icon',
  width: 70,
  cell: (row) => codeIcon(statusOf(row)),
  tip: (row) => statusOf(row).label,
})

const numberAndDates = [
  column.text('cnum', '№ Договора'),
  column.date('dsing', 'Дата подписания', { width: 155 }),
  column.group('Действует', [column.date('dstart', 'С'), column.date('dend', 'По')]),
]

const details = [
  flagColumn('scan', 'Скан', { width: 60 }),
  column.group('Информация', [
    column.coded('tp', 'Тип', contractKinds, { width: 180 }),
    column.quantity('quan', 'Кол-во', { width: 70 }),
    column.money('price', 'Цена за ед.', { whenOpen: true }),
    column.organisation('mc', 'Агент', { whenOpen: true }),
  ]),
  column.group('Параметры', [
    flagColumn('ch_sg', 'Подписан', { width: 110 }),
    flagColumn('ch_ho', 'Есть оригинал', { whenOpen: true }),
    flagColumn('ch_gc', 'Гос.Контракт', { whenOpen: true }),
    flagColumn('ch_fn', 'Завершен', { whenOpen: true }),
    flagColumn('ch_arch', 'Архивный', { whenOpen: true }),
  ]),
  column.text('comment', 'Комментарий'),
]

/**
 * Builds the yes/no submenu for one flag of one contract. The computed key sends that flag alone
 * beside the id: «Да» for `ch_sg` posts `{ id, ch_sg: 1 }` and «Нет» posts 0.
 */
function subMenuForCont(name: string, flag: string, id: Row['id']): ListItem {
  const setTo =
    (value: number): ListItem['action'] =>
    async (list) => {
      await post(`${contractsPath}/edit`, { id, [flag]: value })
      // Runs after the awaited post, so the list is read once the change has been answered. A
      // rejected post skips the reload.
      list.reload()
    }
  return {
    name,
    subMenu: [
      { name: 'Да', icon: 'fas fa-check text-success', action: setTo(1) },
      { name: 'Нет', icon: 'fas fa-minus text-danger', action: setTo(0) },
    ],
  }
}

/**
 * `columns` is left out of the type because each grid must supply its own.
 */
const register: Omit<GridScreen, 'columns'> = {
  id: 'TTabContracts',
  path: `${contractsPath}/list`,
  sort: { dsing: 'desc' },
  select: 'many',
  started: (list, visit) => followInRows('contract', list, visit),
  link: ({ id }) => contractPage(id),
  // Without a contract there is no id to open or edit, so the menu is empty.
  menu: (contract) =>
    contract
      ? [
          {
            name: 'Открыть договор',
            tooltip: 'Открыть договор',
            icon: 'fas fa-circle-info',
            shortcut: 'Alt + O',
            href: contractPage(contract.id),
          },
          {
            name: 'Редактировать договор',
            tooltip: 'Изменить договор',
            icon: 'fas fa-pencil',
            shortcut: 'Alt + N',
            access: `${contractsPath}/edit`,
            action: (list) => editContract(Number(contract.id), () => list.fetchRow(contract.id)),
          },
          {
            name: 'Параметры договора',
            icon: 'far fa-circle-check',
            access: `${contractsPath}/edit`,
            subMenu: flags.map(([flag, name]) => subMenuForCont(name, flag, contract.id)),
          },
          'separator',
        ]
      : [],
}

export const allContracts = gridScreen({
  ...register,
  columns: [
    column.id(),
    column.tickBox(),
    column.text('cname', 'Название Компании', { width: 200, grows: true }),
    column.text('ogrn', 'ОГРН', { hidden: true }),
    column.text('inn', 'ИНН', { hidden: true }),
    ...numberAndDates,
    status,
    ...details,
  ],
})

/**
 * Drops the company columns and the status. The `id` is the same as in the full register, so the
 * two are told apart by `stateName`.
 */
export const contractsOfCounterparty = gridScreen({
  ...register,
  stateName: 'TTabContracts_counterparty',
  // Narrows the shared list path to one counterparty, whose id comes from the page's params.
  data: ({ params }) => ({ cid: params.id }),
  columns: [column.id(), column.tickBox(), ...numberAndDates, ...details],
  add: {
    hint: 'Добавить договор',
    access: `${contractsPath}/add`,
    // The `!` relies on the list being opened where the params hold the counterparty's id.
    open: ({ params }) => addContract(params.id!, params),
  },
})
