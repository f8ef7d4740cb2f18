/*
 * Gives column headings a menu, opened by the button in the heading or by the gestures that
 * `whenMenuAsked` recognises. Both ways build the same entries at the moment of opening, so these
 * match the current grouping. A column whose definition suppresses the menu button has neither the
 * button nor the menu. The sort ranks are handled apart from this, by a class on the grid's host
 * that follows the sorted columns.
 */
import type { Column, ColumnPinnedType, IHeaderParams, IInnerHeaderComponent } from 'ag-grid-community'
import { html, nothing } from 'lit-html'
import { openMenu, type PopupEntry } from '../../../widgets/popup-menu.ts'
import { drawn } from '../../columns/drawn.ts'
import { headingOf } from '../cells/cells.ts'
import type { Grid } from '../grid.ts'
import { gridOf } from '../grid-of.ts'
import { texts } from '../texts.ts'
import { exportItem } from './export.ts'
import { whenMenuAsked } from './menu-gestures.ts'

/** A column's heading with the button of its menu. */
export class Heading implements IInnerHeaderComponent {
  #element!: HTMLElement

  init(params: IHeaderParams): void {
    const { column, displayName } = params
    // Otherwise the click would also sort by the column.
    const keep = { handleEvent: (event: Event) => event.stopPropagation(), passive: true }
    const open = (event: Event) => {
      event.stopPropagation()
      openMenu(entries(gridOf(params), column), event.currentTarget as Element)
    }
    const button = html`<button
      type="button"
      class="grid-column-menu"
      tabindex="-1"
      aria-haspopup="menu"
      aria-label="Меню столбца"
      @touchstart=${keep}
      @click=${open}
    ><i class="fas fa-ellipsis-vertical" aria-hidden="true"></i></button>`
    this.#element = drawn(html`${displayName}${hasMenu(column) ? button : nothing}`)
  }

  getGui = () => this.#element
  /**
   * False tells ag-grid that the heading did not update itself, so a changed one is built anew
   * through `init`.
   */
  refresh = () => false
}

const hasMenu = (column: Column) => !column.getColDef().suppressHeaderMenuButton

export function followColumnMenu(grid: Grid): void {
  whenMenuAsked(grid, (target, at) => {
    // In an input of the header no heading is looked up, so no column is found and the browser's
    // own menu for text remains.
    const heading = target.matches('input') ? null : target.closest('.ag-header-cell')
    const column = grid.api.getColumn(heading?.getAttribute('col-id') ?? '')
    if (!column || !hasMenu(column)) return false
    openMenu(entries(grid, column), at)
    return true
  })
}

/** The rank of a sorted column is hidden while the other sorted columns are. */
export function followSortRanks({ api, host }: Grid): void {
  const mark = () => {
    const sorted = api.getAllDisplayedColumns().filter((column) => column.getSort())
    // With columns `a` and `b` sorted and `b` hidden, one is left and the class is set. It is also
    // set when nothing is sorted.
    host.classList.toggle('grid-one-sort', sorted.length < 2)
  }
  api.addEventListener('sortChanged', mark)
  api.addEventListener('displayedColumnsChanged', mark)
  // Sorting may already be in place before the listeners are, and no event would report it.
  mark()
}

function entries(grid: Grid, column: Column): PopupEntry[] {
  const { api, groups } = grid
  const id = column.getColId()
  // A side of null releases the column.
  const pin = (side: ColumnPinnedType, name: string) => ({
    name,
    action: () => api.setColumnsPinned([id], side),
  })
  // Takes a column that the list is grouped by, which need not be the one whose menu is open. The
  // grid must know its id, as the heading is read without a check.
  const ungroup = (grouped: string) => ({
    name: `${texts.ungroupBy} ${headingOf(api.getColumn(grouped)!)}`,
    icon: 'fas fa-layer-group',
    // `groups.set` gets the whole new list: with `a` and `b` grouped, ungrouping `a` passes only
    // `b`.
    action: () => groups.set(groups.columns.filter((one) => one !== grouped)),
  })
  const group = {
    name: `${texts.groupBy} ${headingOf(column)}`,
    icon: 'fas fa-layer-group',
    // The new column goes last, after those already grouped by.
    action: () => groups.set([...groups.columns, id]),
  }
  // Grouping is offered only for a column that allows it and isn't grouped yet, while ungrouping
  // is offered for each grouped column in every column's menu.
  return [
    {
      name: texts.pinColumn!,
      icon: 'fas fa-thumbtack',
      subMenu: [pin('left', texts.pinLeft!), pin('right', texts.pinRight!), pin(null, texts.noPin!)],
    },
    'separator',
    { name: texts.autosizeThiscolumn!, icon: 'fas fa-text-width', action: () => api.autoSizeColumns([id]) },
    { name: texts.autosizeAllColumns!, action: () => api.autoSizeAllColumns() },
    'separator',
    ...(groups.allows(column) && !groups.columns.includes(id) ? [group] : []),
    ...groups.columns.map(ungroup),
    { name: texts.resetColumns!, icon: 'fas fa-rotate-left', action: () => grid.resetColumns() },
    'separator',
    exportItem(grid),
  ]
}
