/*
 * Translates between the menu on the page and a saved order, in both directions. Keys and links
 * are read from the elements' attributes at each call, so the page itself is the only record of
 * the present order.
 */
import { entryNamed, inOrder, type MenuEntry, type MenuOrder, savedName } from './order.ts'

interface Entry extends MenuEntry {
  item: Element
}

export const menuList = () => document.querySelector<HTMLElement>('.nav-sidebar')!

const entriesOf = (list: Element): Entry[] =>
  [...list.children].map((item) => ({
    item,
    key: item.getAttribute('gac') ?? '',
    link: item.getAttribute('data-link') ?? '',
  }))

const submenuOf = (entry: Entry | undefined) => entry?.item.querySelector(':scope > .children')

/**
 * Appending elements that are already in the list moves them, with their listeners. inOrder
 * returns the unnamed entries too, so the whole list is laid anew.
 */
const arrange = (list: Element, names: string[]) =>
  list.append(...inOrder(entriesOf(list), names).map(({ item }) => item))

/** Applies a saved order; entries that it doesn't name follow in their former order. */
export function loadSidebarSortable({ menu = [], items = {} }: Partial<MenuOrder>): void {
  arrange(menuList(), menu)
  for (const [name, entries] of Object.entries(items)) {
    // A saved section that is no longer in the menu, or has no submenu, is skipped.
    const submenu = submenuOf(entryNamed(entriesOf(menuList()), name))
    if (submenu) arrange(submenu, entries)
  }
}

function namesIn(list: Element): string[] {
  const entries = entriesOf(list)
  return entries.map((entry) => savedName(entry, entries))
}

/** The order on screen, as it is saved. */
export function presentOrder(): MenuOrder {
  // Sections are named among the same neighbours as in namesIn, so the keys of items agree with
  // the names in menu.
  const sections = entriesOf(menuList())
  const items: MenuOrder['items'] = {}
  for (const section of sections) {
    const submenu = submenuOf(section)
    if (submenu?.childElementCount) items[savedName(section, sections)] = namesIn(submenu)
  }
  return { menu: namesIn(menuList()), items }
}
