/*
 * Defines the two grids for binding lifts to a contract: `register`, filled from the server, and
 * `pickedList`, which gets its rows from the page. Both share their main columns and group the
 * lifts by address. `bindingOf` reads from the visit which contract is meant and what to do, and
 * its result goes along with the register's request.
 */
import { addressGroup, comment } from '#app/desks/served/columns.ts'
import { houseItems } from '#app/desks/served/menus.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import type { Visit } from '#lib/visit.ts'
import { editAddress } from '../served/addresses.ts'
import type { Lift } from '../served/lift-columns.ts'
import { addButton, addLifts } from '../served/lifts.ts'

/** The contract or agreement whose lifts the page changes, and whether it adds or removes them. */
export const bindingOf = ({ params: { cid, action, aid, to } }: Visit) => ({
  cid: String(cid),
  action: String(action),
  aid: String(aid),
  to: String(to),
})

/**
 * Entrance 2, letter А, 400 kg, 9 stops and 9 storeys give "п.2А (400кг.) ост: 9 эт: 9". A value
 * that is empty, null or 0 leaves its part out together with its label.
 */
const summary = ({ front, front_l, capacity, stops, storeys }: Lift) =>
  [
    front && `п.${front}`,
    front_l,
    capacity && ` (${capacity}кг.)`,
    stops && ` ост: ${stops}`,
    storeys && ` эт: ${storeys}`,
  ]
    .filter(Boolean)
    .join('')

const shared: column.Columns = [
  column.id(),
  addressGroup(true),
  column.number('front', 'Подъезд', { width: 80 }),
  column.text('front_l', 'Буква', { width: 65 }),
  column.text('regnum', 'Рег.№', { width: 90 }),
  column.text('nfactory', 'Зав.№', { width: 90 }),
  column.quantity('storeys', 'Эт.', { width: 50, hidden: true }),
  column.quantity('stops', 'Ост.', { width: 50, hidden: true }),
  column.quantity('capacity', 'Грузоподъемность', { width: 70, hidden: true }),
  column.quantity('speed', 'Скорость', { width: 85 }),
  column.date('examindate', 'Освидетельствование', { hidden: true }),
  column.reference('mechanic', 'Механик', { width: 150, grows: true }),
]

/**
 * Spread into both grids, so that a lift looks the same in the two steps.
 */
const byAddress = {
  groups: ['short_address'],
  groupColumn: { heading: 'Полный адрес', width: 350, leaf: summary },
}

export const register: List<Lift> = gridScreen<Lift>({
  id: 'TTabMaintenanceElevList',
  path: 'maintenance/contracts/list',
  data: bindingOf,
  columns: [column.tickBox(), ...shared, comment],
  ...byAddress,
  select: 'toggle',
  add: addButton(async () => {
    // A saved form reloads the register, so that lifts added there can be ticked at once.
    // `register` may be named here, as this runs only on a click.
    const { element } = await addLifts()
    element.addEventListener('saved', register.reload)
  }),
  // `row` may be missing, hence the `?.`.
  menu: (row) => [...houseItems('maintenance', row?.address_id, editAddress), 'separator'],
})

/**
 * Has no path: the page supplies the rows through `within` and `setRows`.
 */
export const pickedList = gridScreen<Lift>({
  id: 'TTabMaintenanceElevPreList',
  columns: [column.tickBox(), column.position(), ...shared],
  ...byAddress,
  groupsOpen: true,
  select: 'many',
  menu: () => ['selectAll', 'separator'],
})
