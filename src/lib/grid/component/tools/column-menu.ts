import type { ColumnPinnedType } from 'ag-grid-community'
import { openMenu } from '../../../widgets/popup-menu.ts'
import { headingOf } from '../cells/cells.ts'
import type { Grid } from '../grid.ts'
import { texts } from '../texts.ts'

/** A right click on a heading shows what can be done with its column. */
export function followColumnMenu(grid: Grid): void {
  const { api, groups, host, visit } = grid

  const pin = (id: string, side: ColumnPinnedType, name: string) => ({
    name,
    action: () => api.setColumnsPinned([id], side),
  })

  visit.on(host, 'contextmenu', (event) => {
    const heading = event.target instanceof Element && event.target.closest('.ag-header-cell')
    const column = heading && api.getColumn(heading.getAttribute('col-id') ?? '')
    if (!column) return
    event.preventDefault()
    const id = column.getColId()
    const isGrouped = groups.columns.includes(id)
    const others = groups.columns.filter((one) => one !== id)
    openMenu(
      [
        {
          name: texts.pinColumn!,
          icon: 'fas fa-thumbtack',
          subMenu: [
            pin(id, 'left', texts.pinLeft!),
            pin(id, 'right', texts.pinRight!),
            pin(id, null, texts.noPin!),
          ],
        },
        'separator',
        {
          name: texts.autosizeThiscolumn!,
          icon: 'fas fa-text-width',
          action: () => api.autoSizeColumns([id]),
        },
        { name: texts.autosizeAllColumns!, action: () => api.autoSizeAllColumns() },
        'separator',
        {
          name: `${isGrouped ? texts.ungroupBy : texts.groupBy} ${headingOf(column)}`,
          icon: 'fas fa-layer-group',
          disabled: !column.getColDef().field,
          action: () => groups.set(isGrouped ? others : [...others, id]),
        },
        { name: texts.resetColumns!, icon: 'fas fa-rotate-left', action: () => grid.resetColumns() },
      ],
      { x: event.clientX, y: event.clientY },
    )
  })
}
