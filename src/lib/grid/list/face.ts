import type { Row } from '../../server/request.ts'
import { groupRows } from '../columns/group-rows.ts'
import { fetchRow, takeRows } from '../companion.ts'
import type { FilterModel } from '../interface.ts'
import { JT } from '../tab.ts'
import type { GridScreen } from './definition.ts'

/** A list as modules use it. While it isn't on the page it has no rows, and ignores changes. */
export interface ListFace<R extends Row = Row> {
  readonly id: string
  isShown(): boolean
  /** The loaded rows in the order of the list. */
  rows(): R[]
  row(id: R['id']): R | undefined
  /** The selected rows in the order of the list. Those hidden by a filter come last. */
  selected(): R[]
  /** The rows as the server has them, after the running saves: without values that it has refused. */
  stored(rows: R[]): Promise<R[]>
  select(ids: R['id'][]): void
  /** Selects every loaded row. */
  selectAll(): void
  /** Deselects these rows, or all. */
  deselect(ids?: R['id'][]): void

  /** Reloads the list from the top, with its filters. */
  reload(): void
  /** Loads the rows again, and keeps the scroll position and the selection. */
  refresh(): void
  /** Replaces the rows with the same ids and puts the others on top. */
  take(rows: R[]): void
  /** Replaces a loaded row; others are ignored. */
  update(row: R): void
  /** Changes fields of a loaded row until it is loaded again. */
  patch(id: R['id'], fields: Partial<R>): void
  remove(ids: R['id'][]): void
  /** Loads one row again, and updates it in its place unless `action` is "add" or "remove". */
  fetchRow(id: R['id'], action?: unknown): void
  /** Replaces all rows of a list that the page holds. */
  setRows(rows: R[]): void
  /** Ends the edit of a cell and keeps its value. */
  finishEdit(): void
  showColumn(field: string, isShown: boolean): void

  filter(): FilterModel
  /** Sets the filters and removes all others: `{ status: anyOf(6, 9) }`. */
  setFilter(filter: FilterModel): void
  /** Removes the filters and the quick search. */
  showAll(): void
  /** Renders the toolbar again. */
  drawTools(): void
}

/** The filter of a column over codes. */
export const anyOf = (...codes: (string | number)[]): FilterModel[string] => ({
  filterType: 'set',
  values: codes.map(String),
})

export function faceOf<R extends Row>({ id, path }: Pick<GridScreen<R>, 'id' | 'path'>): ListFace<R> {
  const grid = () => (JT[id]?.isShown ? JT[id] : undefined)
  const api = () => grid()?.tab.api
  const row = (id: R['id']) => api()?.getRowNode(id)?.data as R | undefined
  const update = (row: Row) => api()?.applyTransaction({ update: [row] })
  const selected = () => (api()?.getSelectedRows() ?? []) as R[]

  return {
    id,
    isShown: () => grid() !== undefined,
    rows() {
      const rows: R[] = []
      api()?.forEachNode(({ data }) => rows.push(data as R))
      return rows.filter((row) => !groupRows.has(row))
    },
    row,
    selected,
    stored: async (rows) => ((await grid()?.storedRows(rows)) ?? rows) as R[],
    select(ids) {
      for (const id of ids) api()?.getRowNode(id)?.setSelected(true)
    },
    selectAll: () => api()?.selectAll(),
    deselect(ids) {
      const leaving = ids && new Set(ids.map(String))
      for (const node of api()?.getSelectedNodes() ?? [])
        if (!leaving || leaving.has(node.id)) node.setSelected(false)
    },
    reload: () => api()?.refreshServerSide({ purge: true }),
    refresh: () => api()?.refreshServerSide({ isUnasked: true }),
    take(rows) {
      const shown = grid()
      if (shown) takeRows(shown, rows)
    },
    update,
    patch(id, fields) {
      const known = row(id)
      const shown = grid()
      if (known && shown) update({ ...shown.storedRow(known), ...fields })
    },
    remove: (ids) => api()?.applyTransaction({ remove: ids.map((id) => ({ id })) }),
    fetchRow(id, action) {
      const shown = grid()
      if (shown && path)
        fetchRow(shown, path, id, action === 'add' || action === 'remove' ? action : 'update')
    },
    setRows: (rows) => api()?.setRowData(rows),
    finishEdit: () => api()?.stopEditing(),
    showColumn: (colId, isShown) => api()?.applyColumnState({ state: [{ colId, hide: !isShown }] }),
    filter: () => api()?.getFilterModel() ?? {},
    setFilter: (filter) => api()?.setFilterModel(filter),
    showAll() {
      grid()?.clearSearch()
      api()?.setFilterModel(null)
    },
    drawTools: () => grid()?.drawTools(),
  }
}
