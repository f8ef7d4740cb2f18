/*
 * Builds the menu entries that lead from a served row to its house, customer and contract. Links
 * pass through one helper that turns an id into an address or a disabled entry, while adding and
 * editing a house go through the `edit` function that the caller hands in.
 */
import { contractPage, counterpartyPage } from '#app/system/customers/public.ts'
import type { ListItem } from '#lib/grid/screen.ts'
import type { DeskName } from '../desk.ts'
import { addressLink } from '../links.ts'
import type { Served } from './record.ts'

/**
 * Undefined, null, 0 and unparsable text all fail the test, so `link` is called only with an id
 * above zero, and gets it unconverted.
 */
const opening = (name: string, icon: string, id: unknown, link: (id: unknown) => string): ListItem =>
  Number(id) > 0 ? { name, icon, href: link(id) } : { name, icon, disabled: true }

export const openHouse = (desk: DeskName, id: unknown) =>
  opening('Открыть дом', 'fas fa-circle-info', id, (house) => addressLink(desk, house))

/**
 * `edit` serves both entries: with an id it edits that house, without one it adds a house.
 */
export const houseItems = (desk: DeskName, id: unknown, edit: (id?: number) => unknown): ListItem[] => [
  openHouse(desk, id),
  {
    name: 'Редактировать дом',
    icon: 'fas fa-pen',
    disabled: !(Number(id) > 0),
    action: () => edit(Number(id)),
  },
  { name: 'Добавить дом', icon: 'fas fa-plus', action: () => edit() },
]

/** The same items below one heading. */
export const houseMenu = (...house: Parameters<typeof houseItems>): ListItem => ({
  name: 'Дом',
  icon: 'fas fa-building',
  subMenu: houseItems(...house).map((item) => ({ ...item, name: item.name.replace(' дом', '') })),
})

export const contractMenu = (row?: Served): ListItem => ({
  name: 'Контракт',
  icon: 'fas fa-file-contract',
  subMenu: [
    opening('Заказчик', 'fas fa-user-tie', row?.client, counterpartyPage),
    opening('Договор', 'fas fa-file-lines', row?.agreement, contractPage),
  ],
})
