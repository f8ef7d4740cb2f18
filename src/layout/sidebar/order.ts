/** An entry of the menu as its markup names it: by access key and by the page it leads to. */
export interface MenuEntry {
  key: string
  link: string
}

export interface MenuOrder {
  menu: string[]
  items: Record<string, string[]>
}

/** The name of an entry in a saved order: its access key, or its link if the key is missing or used twice. */
export const savedName = (entry: MenuEntry, neighbours: MenuEntry[]) =>
  entry.key && neighbours.filter(({ key }) => key === entry.key).length === 1 ? entry.key : entry.link

export const entryNamed = <T extends MenuEntry>(entries: T[], name: string) =>
  entries.find(({ key }) => key === name) ?? entries.find(({ link }) => link === name)

/**
 * Puts the named entries first, in the order of the names, and then the others. If a name is repeated, its last place
 * counts.
 */
export function inOrder<T extends MenuEntry>(entries: T[], names: string[]): T[] {
  const first = new Set<T>()
  for (const name of names) {
    const entry = entryNamed(entries, name)
    if (!entry) continue
    first.delete(entry)
    first.add(entry)
  }
  return [...first, ...entries.filter((entry) => !first.has(entry))]
}
