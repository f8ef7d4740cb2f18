/** A section of the menu as a module gives it; sections with one parent become one. */
export interface MenuSection {
  parent: string
  name?: string
  ico?: string
  /** Access key. */
  ac?: string
  children?: MenuItem[]
}

export interface MenuItem {
  name: string
  /** The page's path below the section. */
  url: string
  ico?: string
  ac?: string
  badge?: string
}

export interface TopEntry {
  name?: string
  ico?: string
  ac?: string
  url: string
  children: MenuItem[]
}

const startPage: TopEntry = {
  name: 'Главная панель',
  url: 'dashboard',
  ac: 'dashboard',
  ico: 'fas fa-tachometer-alt',
  children: [],
}

const byCharacters = (one: MenuItem, other: MenuItem) =>
  one.name < other.name ? -1 : one.name > other.name ? 1 : 0

/** The menu: the start page, then the sections in the order of their first appearance, their items by name. */
export function buildMenu(sections: MenuSection[]): TopEntry[] {
  const menu: TopEntry[] = [{ ...startPage }]
  for (const { parent, name, ico, ac, children = [] } of sections) {
    const entry = menu.find(({ url }) => url === parent)
    if (!entry) {
      menu.push({ name, ico, ac, url: parent, children })
      continue
    }
    entry.name ??= name
    entry.ico ??= ico
    entry.ac = ac ?? entry.ac
    entry.children = [...entry.children, ...children]
  }
  return menu.map((entry) => ({ ...entry, children: entry.children.toSorted(byCharacters) }))
}
