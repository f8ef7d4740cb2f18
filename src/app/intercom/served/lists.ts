/*
 * Holds the two grids of the intercom desk, houses and intercoms, with the forms that feed them.
 * Both share one status column, one row class and one address form. The forms name the grid to
 * reload through a function, because the grids are declared further down and don't exist yet when
 * the forms are made. `intercomsAt` narrows the intercom grid to one house for that house's card.
 */
import { addressLink } from '#app/desks/links.ts'
import { addressForm } from '#app/desks/served/address-form.ts'
import { bulkAdd } from '#app/desks/served/bulk-add.ts'
import * as served from '#app/desks/served/columns.ts'
import { houseItems } from '#app/desks/served/menus.ts'
import type { House } from '#app/desks/served/record.ts'
import { codeTable } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import { type AddButton, gridScreen, type List } from '#lib/grid/screen.ts'
import type { Row } from '#lib/server/request.ts'

const desk = 'intercom'

const Status = { served: 0, removed: 1 } as const

const statuses = codeTable({
  [Status.served]: { label: 'Обслуживаем', icon: 'fas fa-check', color: 'text-success' },
  [Status.removed]: { label: 'Снят', icon: 'fas fa-xmark', color: 'text-danger' },
})

const status = column.coded('status', 'Обслуживаем', statuses, {
  show: 'icon',
  width: 120,
  otherwise: '',
  edit: column.oneOf(statuses),
})

/**
 * The status is converted before comparing, so a row that carries it as the text '1' is marked as
 * removed just like one with the number 1.
 */
const rowClasses = { 'row-unserved': (row: Row) => Number(row.status) === Status.removed }

const editAddress = addressForm({ desk, id: 'FormAddIntercomAddr', saved: { reload: () => addresses } }).open

export const addresses: List = gridScreen({
  id: 'TTabIntercomAddresses',
  path: 'intercom/address/list',
  columns: [
    column.id(),
    served.addressGroup(),
    served.entrances,
    served.assigned(desk, 'ids', 'ОДС', { width: 80 }),
    column.group('Закрепления', [
      served.assigned(desk, 'foreman', 'Прораб'),
      served.assigned(desk, 'mechanic', 'Механик'),
    ]),
    ...served.customerAndNotes,
    status,
  ],
  rowClasses,
  link: ({ id }) => addressLink(desk, id),
  add: { hint: 'Добавить адрес', open: () => editAddress() },
  // A row here is the house itself, so its own `id` goes to the house items. The row may be
  // absent, hence `?.`.
  menu: (row) => [...houseItems(desk, row?.id, editAddress), 'separator'],
  edit: 'intercom/address/edit',
  groupEdit: true,
})

const addIntercoms = bulkAdd({
  desk,
  id: 'FormAddIntercomElev',
  title: 'Добавление домофонов',
  path: 'intercom/intercom/add',
  columns: { flatStart: 'Квартиры: С', flatEnd: 'По', tp: 'З/У' },
  saved: { reload: () => intercoms },
})

const addButton = (house?: House): AddButton => ({
  hint: 'Добавить домофоны',
  open: () => addIntercoms(house),
})

/**
 * Builds the columns anew for either use: the full list shows the address, while the list on a
 * house's card hides it, as it would be the same in each row.
 */
const intercomColumns = (hidesAddress: boolean): column.Columns => [
  column.id(),
  served.addressGroup(hidesAddress),
  column.number('front', 'Подъезд', { width: 80, edit: served.whole(99) }),
  column.group('Квартиры', [
    column.text('flatStart', 'С', { width: 70, edit: column.typed('text') }),
    column.text('flatEnd', 'По', { width: 80, edit: column.typed('text') }),
  ]),
  ...served.careColumns(desk),
  status,
  served.comment,
]

export const intercoms: List = gridScreen({
  id: 'TTabIntercomList',
  path: 'intercom/intercom/list',
  // `intercomsAt` replaces this `address` with the id of its house.
  data: () => ({ address: '' }),
  columns: intercomColumns(false),
  rowClasses,
  add: addButton(),
  // A row here is an intercom, so the house is found by `address_id`; `id` would open the wrong
  // record.
  menu: (row) => [...houseItems(desk, row?.address_id, editAddress), 'separator'],
  edit: 'intercom/intercom/edit',
  groupEdit: true,
})

export const intercomsAt = (house: House) =>
  intercoms.within({ data: { address: house.id }, columns: intercomColumns(true), add: addButton(house) })
