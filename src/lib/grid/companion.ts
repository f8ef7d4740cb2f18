import { expose } from '../registry.ts'
import { post, quietly, type Reply, type Row } from '../server/request.ts'
import { icoFilter, icoRenderer } from './column-types.ts'
import { fullScreenItem } from './full-screen.ts'
import type { GridInterface } from './interface.ts'
import { type MenuItem, selectAllItem } from './menu-entry.ts'
import { JT, type JTab } from './tab.ts'

/** The grid with a name, while its element is on the page. */
const onPage = (name: string): JTab | undefined => (document.getElementById(name) ? JT[name] : undefined)

/** Updates the rows that a grid shows, and puts the others on top. */
export function takeRows({ tab: { api } }: JTab, rows: Row[]): void {
  const isShown = ({ id }: Row) => api.getRowNode(id) !== undefined
  api.applyServerSideTransaction({
    update: rows.filter(isShown),
    add: rows.filter((row) => !isShown(row)).reverse(),
  })
}

type MenuPlace = { api: GridInterface }

type Action = 'update' | 'add' | 'remove'

export async function fetchRow(
  { tab: { api } }: JTab,
  path: string,
  id: unknown,
  action: Action = 'update',
): Promise<void> {
  const filterModel = { id: { filterType: 'text', type: 'equals', filter: String(id) } }
  const asked = { startRow: 0, endRow: 1, pivotMode: false, filterModel }
  const [row] = (await quietly(post<Reply>(path, asked)))?.rows ?? []
  if (row) api.applyServerSideTransaction({ [action]: [row] })
}

/** What dialogs, pushes and deployments can do with a grid by its name. */
const TabJS = {
  Menu: {
    SelectAll: ({ api }: MenuPlace): MenuItem => selectAllItem(api.selectAll),
    FullScreen: ({ api }: MenuPlace): MenuItem => fullScreenItem(document.getElementById(api.thisTabName)!),
  },

  /** Reloads a grid with its filters. */
  updata: (name: string): void => JT[name]?.tab.api.refreshServerSide({ purge: true }),

  /** Updates one record, from a reply that holds it or by a request to a list path. */
  updateRow(name: string, source: Reply | string, id?: unknown, action?: Action): void {
    const grid = onPage(name)
    if (!grid) return
    if (typeof source === 'string') fetchRow(grid, source, id, action)
    else takeRows(grid, source.rows ?? [])
  },

  icoFilter,
  icoRenderer,
  loadCSS: () => {},
}

declare global {
  interface Window {
    TabJS: typeof TabJS
  }
}

expose('TabJS', TabJS)
