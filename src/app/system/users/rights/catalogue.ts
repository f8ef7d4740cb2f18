/** One API method that a right can be given for. */
export interface Entry {
  id: number
  desc?: string
  /** Its place in the tree, ending with its own name. */
  path: string[]
  /** 0 nothing to choose, 1 levels, 2 sub-rights, 3 both. */
  restriction: number
  /** Level → label. */
  rt?: Record<string, string> | null
  /** Sub-right → label. */
  rx?: Record<string, string>
}

export type Method = Entry & { method: string }

export interface Rights {
  /** Method → level; a method that is not granted is absent. */
  access: Record<string, number | string>
  rx: Record<string, string[]>
}

/** The level -1 takes away the method or, where one is named, the sub-right. */
export interface Change {
  method: string
  access: number
  rx?: string
}

export interface Branch {
  key: string
  name: string
  entry?: Method
  children: Branch[]
}

export const revoked = -1

const defaultLevels = { 0: 'Без ограничений', 1: 'Только свои' }

const allLevels = ({ rt }: Entry) => Object.entries(rt && Object.keys(rt).length ? rt : defaultLevels)

export const levelsOf = (entry: Entry) => ([1, 3].includes(Number(entry.restriction)) ? allLevels(entry) : [])

export const subRightsOf = ({ restriction, rx }: Entry) =>
  [2, 3].includes(Number(restriction)) ? Object.entries(rx ?? {}) : []

/** A method is granted with its narrowest level. */
export const firstLevel = (entry: Entry): number =>
  Number(entry.restriction) === 0 ? 0 : Math.max(...allLevels(entry).map(([level]) => Number(level)))

export const levelIn = ({ access }: Rights, method: string): number =>
  Object.hasOwn(access, method) ? Number(access[method]) : revoked

export const subRightsIn = ({ rx }: Rights, method: string): string[] => Object.values(rx[method] ?? [])

/** The rights as they will be once the server has taken a change. */
export function withChange(rights: Rights, { method, access, rx }: Change): Rights {
  if (!rx) return { ...rights, access: { ...rights.access, [method]: access } }
  const others = subRightsIn(rights, method).filter((key) => key !== rx)
  return { ...rights, rx: { ...rights.rx, [method]: access === revoked ? others : [...others, rx] } }
}

/** The entries in the order of their ids, each below the names of its path. */
export function treeOf(catalogue: Record<string, Entry>): Branch[] {
  const root: Branch = { key: '', name: '', children: [] }
  for (const [method, entry] of Object.entries(catalogue).sort(([, one], [, other]) => one.id - other.id)) {
    let branch = root
    for (const [depth, name] of entry.path.entries()) {
      const isLast = depth === entry.path.length - 1
      const known = branch.children.find((child) => child.name === name && !(isLast && child.entry))
      const next = known ?? { key: `${branch.key}/${branch.children.length}`, name, children: [] }
      if (!known) branch.children.push(next)
      branch = next
    }
    branch.entry = { ...entry, method }
  }
  return root.children
}
