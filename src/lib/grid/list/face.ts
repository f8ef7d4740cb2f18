import type { Row } from '../../server/request.ts'
import { groupRows } from '../columns/group-rows.ts'
import { fetchRow, takeRows } from '../companion.ts'
import type { FilterModel } from '../interface.ts'
import { JT } from '../tab.ts'
import type { GridScreen } from './definition.ts'

/** What modules ask of a list. While it is not on the page, changes are skipped and it has no rows. */
export interface ListFace<R extends Row = Row> {
  readonly id: string
  isShown(): boolean
  /** The loaded rows in the list's order; of a list that the page holds, all of them. */
  rows(): R[]
  row(id: R['id']): R | undefined
  /** The selected rows in the list's order; those that a filter hides come last. */
  selected(): R[]
  /** Rows as the server has them, once it has answered: without what was typed and refused. */
  stored(rows: R[]): Promise<R[]>
  select(ids: R['id'][]): void
  /** Selects every loaded row. */
  selectAll(): void
  /** Takes these rows out of the selection, or all. */
  deselect(ids?: R['id'][]): void

  /** Loads the list again from the top, with its filters. */
  reload(): void
  /** Replaces the rows with the same ids and puts the others on top. */
  take(rows: R[]): void
  /** Replaces a row that is loaded; any other is skipped. */
  update(row: R): void
  /** Changes some fields of a loaded row, until it is loaded again. */
  patch(id: R['id'], fields: Partial<R>): void
  remove(ids: R['id'][]): void
  /** Reads one row again from the list's path; it is updated in place unless `action` is "add" or "remove". */
  fetchRow(id: R['id'], action?: unknown): void
  /** Replaces all rows of a list that the page holds. */
  setRows(rows: R[]): void
  /** Takes what is being typed into a cell. */
  finishEdit(): void
  showColumn(field: string, isShown: boolean): void

  filter(): FilterModel
  /** Replaces the filters of all columns: `{ status: anyOf(6, 9) }`. */
  setFilter(filter: FilterModel): void
  /** Drops the filters and the quick search. */
  showAll(): void
  /** Draws the toolbar again. */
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
