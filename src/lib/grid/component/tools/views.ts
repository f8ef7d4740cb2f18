/*
 * Keeps the list of a grid's saved views and offers them in a menu where they can be opened,
 * renamed or created. load() fills the list that the menu and the dialog's presets read, and it
 * runs again after each save or deletion. Opening a view fetches its content and applies it to the
 * grid part by part.
 */
import { html } from 'lit-html'
import { post, type Reply } from '../../../server/request.ts'
import { fromJson } from '../../../text/json.ts'
import { openMenu, type PopupEntry } from '../../../widgets/popup-menu.ts'
import type { Grid } from '../grid.ts'
import { readableColumns, readableFilters } from './readable.ts'

interface SavedView {
  id: number
  ico: string
  title: string
}

/**
 * "filter" and "column" are JSON texts, "group" is a list joined by commas, and "pivot" is 1 when
 * on.
 */
interface ViewContent {
  filter?: string
  column?: string
  /** The ids of the columns that the rows are grouped by. */
  group?: string
  pivot?: number | string
}

/** The views of a grid that its user has saved: filters, columns and groups under a name. */
export class Views {
  readonly #grid: Grid
  #list: SavedView[] = []

  constructor(grid: Grid) {
    this.#grid = grid
  }

  async load(): Promise<void> {
    const { tab, visit } = this.#grid
    const { count, res } = await post<{ count?: number; res?: SavedView[] }>(
      'system/myTables/list',
      { tab: tab.name },
      { visit },
    )
    // A missing or zero count gives an empty list, whatever else the reply holds.
    this.#list = Number(count) > 0 ? (res ?? []) : []
  }

  showMenu(button: Element): void {
    const line = (view: SavedView): PopupEntry => ({
      name: view.title,
      icon: view.ico,
      action: () => this.open(view.id),
      aside: html`<button
        type="button"
        class="popup-aside"
        title="Переименовать список"
        aria-label="Переименовать список ${view.title}"
        @click=${() => this.edit(view.id)}
      ><i class="fas fa-pen" aria-hidden="true"></i></button>`,
    })
    const create: PopupEntry = {
      name: 'Создать',
      icon: 'fas fa-plus text-success',
      action: () => this.edit(0),
    }
    openMenu(
      [create, ...(this.#list.length ? (['separator'] as const) : []), ...this.#list.map(line)],
      button,
    )
  }

  /** Opens the dialog for a new view of the grid as it is, or for the name of a saved one. */
  async edit(id: number): Promise<void> {
    const { api: own } = this.#grid.tab.tab
    const view = this.#list.find((one) => one.id === id)
    // Id 0 matches no saved view, so the grid's present state is captured. A saved view passes
    // only its title and icon.
    const presets = view
      ? { title: view.title, ico: view.ico }
      : {
          TableName: this.#grid.tab.name,
          FilterModel: JSON.stringify(own.getFilterModel()),
          ColumnState: JSON.stringify(own.getColumnState()),
          Pivot: own.isPivotMode() ? '1' : '0',
          GroupState: own.getRowGroupColumns().join(','),
        }
    // The dialog's code is loaded only when it is first needed.
    const { viewDialog } = await import('./view-dialog.ts')
    viewDialog.open(id, { presets, onSaved: () => this.load() })
  }

  async open(id: number): Promise<void> {
    const { visit, tab } = this.#grid
    const { filter, column, group, pivot } = await post<ViewContent & Reply>(
      'system/myTables/info',
      { id },
      { visit },
    )
    const { api: own } = tab.tab
    // Unreadable parts of a view are left out.
    const [filters, columns] = [readableFilters(fromJson(filter)), readableColumns(fromJson(column))]
    if (filters) this.#grid.restoreFilters(filters)
    if (columns) own.applyColumnState({ state: columns, applyOrder: true })
    // Unlike filters and columns, pivot mode and groups are always set: a view without them
    // switches them off.
    own.setPivotMode(Number(pivot) === 1)
    // An empty text must become an empty list, since splitting it would give one empty id.
    own.setRowGroupColumns(group ? group.split(',') : [])
  }

  async remove(id: number): Promise<void> {
    const { removed } = await import('./view-dialog.ts')
    if (await removed(id)) this.load()
  }
}
