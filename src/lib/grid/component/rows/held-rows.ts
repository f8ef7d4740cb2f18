import type { Row } from '../../../server/request.ts'
import type { RowChange } from '../../interface.ts'
import type { Grid } from '../grid.ts'
import type { GridRows } from './rows.ts'

/** Rows that the page itself holds; the component filters and sorts them. */
export class HeldRows implements GridRows {
  readonly #grid: Grid

  constructor(grid: Grid) {
    this.#grid = grid
  }

  start(): void {
    this.#grid.api.addEventListener('modelUpdated', () => this.#count())
    this.#count()
  }

  #count(): void {
    const { api, status } = this.#grid
    status.count(api.getDisplayedRowCount(), [...this.loaded()].length)
  }

  keyOf = (row: Row): string => String(row.id)

  at = (index: number): Row | undefined => this.#grid.api.getDisplayedRowAtIndex(index)?.data

  loaded(): Row[] {
    const rows: Row[] = []
    this.#grid.api.forEachNode(({ data }) => data && rows.push(data))
    return rows
  }

  withId(id: unknown): Row[] {
    const row = this.#grid.api.getRowNode(String(id))?.data
    return row ? [row] : []
  }

  change({ add, update = [], remove = [] }: RowChange): void {
    const known = (row: Pick<Row, 'id'>) => this.withId(row.id)
    this.#grid.api.applyTransaction({
      add,
      addIndex: 0,
      update: update.filter((row) => known(row).length),
      remove: remove.flatMap(known),
    })
  }

  set = (rows: Row[]): void => this.#grid.api.setGridOption('rowData', rows)

  load = async (): Promise<void> => {}
  reload(): void {}
}
