export interface Category {
  id: number | string
  title: string
  parent?: number | string | null
  count?: number | string
}

export type Branch = Category & { children: Branch[] }

/** Parents come before their children. A category whose parent is missing is placed at the top level. */
export function branchesOf(categories: Category[]): Branch[] {
  const top: Branch[] = []
  const known = new Map<string, Branch>()
  for (const category of categories) {
    const branch = { ...category, children: [] }
    const siblings = known.get(String(category.parent))?.children ?? top
    siblings.push(branch)
    known.set(String(category.id), branch)
  }
  return top
}
