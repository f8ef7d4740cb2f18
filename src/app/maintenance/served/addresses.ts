/*
 * Defines the grid of served addresses and the form that edits one of them. The two refer to each
 * other: the grid opens the form from its add button and row menu, and the form names the grid as
 * the one whose rows a save concerns.
 */
import { addressLink } from '#app/desks/links.ts'
import { addressForm } from '#app/desks/served/address-form.ts'
import { addressGroup, assigned, customerAndNotes, entrances, whole } from '#app/desks/served/columns.ts'
import { contractMenu, houseMenu } from '#app/desks/served/menus.ts'
import type { Served } from '#app/desks/served/record.ts'
import { codeTable } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { servedOnly } from './served-only.ts'

const desk = 'maintenance'

const staffStates = codeTable({
  0: { label: 'Работает', icon: 'fas fa-check', color: 'text-success' },
  9: { label: 'Уволен', icon: 'fas fa-xmark', color: 'text-danger' },
})

/**
 * Pairs a person's column with one for their state, whose field is the person's with `_st` added:
 * `foreman` is followed by `foreman_st`, where 9 shows a dismissed person.
 */
const withState = (person: column.Column) => [
  person,
  column.coded(`${person.field}_st`, 'Состояние', staffStates, { show: 'icon', whenOpen: true }),
]

/**
 * `rows` is a function because `addresses` is declared further down and can't be read yet when
 * this line runs.
 */
export const editAddress = addressForm({
  desk,
  id: 'FormAddMaintenanceAddr',
  hasChief: true,
  locksAddress: true,
  saved: { rows: () => addresses },
}).open

/**
 * A row counts as unserved when its `client` is 0, '0', empty or missing, since all of these fail
 * the number test. The second mechanic has a field of its own but uses the input of `mechanic`.
 */
export const addresses: List<Served> = gridScreen<Served>({
  id: 'TTabMaintenanceAddresses',
  path: 'maintenance/address/list',
  ...servedOnly('showAllAddress'),
  columns: [
    column.id(),
    addressGroup(),
    entrances,
    column.number('floors', 'Этажей', { hidden: true, width: 80, edit: whole(120) }),
    assigned(desk, 'ids', 'ОДС', { width: 80 }),
    column.group('Закрепления', [
      ...withState(assigned(desk, 'chief', 'Начальник', { whenOpen: true })),
      ...withState(assigned(desk, 'foreman', 'Прораб')),
      ...withState(assigned(desk, 'mechanic', 'Механик')),
      ...withState(assigned(desk, 'mechanic2', 'Механик 2', { input: 'mechanic' })),
    ]),
    assigned(desk, 'emergency', 'Аварийная'),
    ...customerAndNotes,
  ],
  rowClasses: { 'row-unserved': ({ client }) => !Number(client) },
  link: ({ id }) => addressLink(desk, id),
  add: { hint: 'Добавить адрес', access: 'maintenance/address/add', open: () => editAddress() },
  // There may be no row, hence `row?.id`.
  menu: (row) => [houseMenu(desk, row?.id, editAddress), contractMenu(row), 'separator'],
  edit: 'maintenance/address/edit',
  groupEdit: true,
})
