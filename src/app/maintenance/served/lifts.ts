/*
 * Holds the desk's grid of lifts, the dialog that adds lifts, and a narrowed form of the grid for
 * a single house. The grid's button opens the dialog and the dialog names the grid for its saved
 * rows, so the two refer to each other and one side has to be read late.
 */
import { liftLink } from '#app/desks/links.ts'
import { bulkAdd } from '#app/desks/served/bulk-add.ts'
import { contractMenu, houseMenu } from '#app/desks/served/menus.ts'
import type { House } from '#app/desks/served/record.ts'
import { type AddButton, gridScreen, type List } from '#lib/grid/screen.ts'
import { editAddress } from './addresses.ts'
import { byEntrance, isGivenUp, type Lift, liftColumns } from './lift-columns.ts'
import { servedOnly } from './served-only.ts'

/**
 * `rows` is a function because `lifts` is declared further down: reading it while this call runs
 * would throw.
 */
export const addLifts = bulkAdd({
  desk: 'maintenance',
  id: 'FormAddMaintenanceElev',
  title: 'Добавление лифтов',
  path: 'maintenance/elevators/add',
  columns: { front_l: 'Буква', regnum: 'Рег.№', nfactory: 'Зав.№' },
  hasCount: true,
  saved: { rows: () => lifts },
})

export const addButton = (open: () => unknown): AddButton => ({
  hint: 'Добавить лифты',
  access: 'maintenance/elevators/add',
  open,
})

const served = servedOnly('showAllElevators')

/**
 * The written type is needed: `lifts` and `addLifts` mention each other, and the compiler can't
 * infer a type from such a circle.
 */
export const lifts: List<Lift> = gridScreen<Lift>({
  id: 'TTabMaintenanceElevators',
  path: 'maintenance/elevators/list',
  // A function, so the stored flag is read at the time of the call. With the flag at 0 it adds
  // `onlyActual: 1`; with the flag set it adds nothing.
  data: () => ({ address: '', ...served.data() }),
  columns: () => liftColumns(),
  sort: byEntrance,
  rowClasses: { 'row-unserved': isGivenUp },
  link: ({ id }) => liftLink(id),
  add: addButton(() => addLifts()),
  buttons: served.buttons,
  // `row` may be absent, hence the optional access.
  menu: (row) => [houseMenu('maintenance', row?.address_id, editAddress), contractMenu(row), 'separator'],
  edit: 'maintenance/elevators/edit',
  groupEdit: true,
})

/**
 * Sends the house's id as `address`, hides the address column, which would repeat itself in the
 * rows, and hands the house to the adding dialog.
 */
export const liftsAt = (house: House) =>
  lifts.within({
    data: { address: house.id },
    columns: () => liftColumns({ hidesAddress: true }),
    add: addButton(() => addLifts(house)),
  })

export const addressCrumbs = [
  { a: '#/maintenance', n: 'Обслуживание' },
  { a: '#/maintenance/address', n: 'Адреса' },
]
