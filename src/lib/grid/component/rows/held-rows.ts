import type { Column, IRowNode } from 'ag-grid-community'
import type { Row } from '../../../server/request.ts'
import { comparable } from '../../../text/comparable.ts'
import { groupRows } from '../../columns/group-rows.ts'
import type { RowChange } from '../../interface.ts'
import { textIn } from '../cells/cells.ts'
import type { Grid } from '../grid.ts'
import type { GridRows } from './rows.ts'

/** Rows that the page holds itself. ag-grid filters and sorts them; they are grouped here. */
export class HeldRows implements GridRows {
  readonly #grid: Grid
  #rows: Row[] = []
  #headings = new Map<string, Row>()

  constructor(grid: Grid) {
    this.#grid = grid
  }

  start(): void {
    const { api, ranges, focus, selection } = this.#grid
    api.addEventListener('modelUpdated', () => {
      if (api.isDestroyed()) return
      this.#count()
      ranges.clear()
      focus.follow()
      selection.draw()
    })
    this.#count()
    if (this.#grid.tab.loadRows) this.fetch()
    else this.set([])
  }

  /** Loads the rows. After a failure the old ones stay. */
  async fetch(): Promise<void> {
    const { tab, visit, loading, lateChanges, edits } = this.#grid
    if (!tab.loadRows) return
    loading.show('asked')
    try {
      const { reply, current } = await lateChanges.during(visit.latest('rows', tab.loadRows()))
      // Copies, so that edits don't change the record that a reload starts from.
      const rows = reply.flatMap((row) => current(row) ?? []).map((row) => ({ ...row }))
      edits.whenStill(() => this.#showAnew(rows))
    } catch (failure) {
      loading.show('failed')
      throw failure
    }
  }

  #showAnew(rows: Row[]): void {
    const { stored, loading } = this.#grid
    stored.keepIn(rows)
    this.set(rows)
    loading.show('shown')
  }

  /** The quick search looks in the texts that the cells show. */
  isFound = ({ data }: IRowNode<Row>): boolean => {
    const grid = this.#grid
    const wanted = comparable(grid.toolbar.search.trim())
    const has = (column: Column) => data && comparable(textIn(grid, data, column)).includes(wanted)
    return grid.api.getColumns()?.some(has) ?? true
  }

  #count(): void {
    this.#grid.status.count(this.found().length, this.#rows.length)
  }

  found = (): Row[] => {
    const found: Row[] = []
    this.#grid.api.forEachNodeAfterFilter(({ data }) => data && !groupRows.has(data) && found.push(data))
    return found
  }

  keyOf = (row: Row): string => String(row.id)
  at = (index: number): Row | undefined => this.#grid.api.getDisplayedRowAtIndex(index)?.data

  placeOf = (row: Row): number | undefined =>
    this.#grid.api.getRowNode(this.keyOf(row))?.rowIndex ?? undefined

  displayed = (): Row[] =>
    Array.from({ length: this.#grid.api.getDisplayedRowCount() }, (_, index) => this.at(index) ?? []).flat()

  /** Rows hidden by a filter or a closed group come last. */
  loaded(): Row[] {
    const place = (row: Row) =>
      this.#grid.api.getRowNode(this.keyOf(row))?.rowIndex ?? Number.MAX_SAFE_INTEGER
    return [...this.#rows].sort((one, other) => place(one) - place(other))
  }

  withId = (id: unknown): Row[] => this.#rows.filter((row) => String(row.id) === String(id))

  /** Waits for the end of an edit: ag-grid would stop it, and the next letters would go to another row. */
  set(rows: Row[]): void {
    this.#rows = rows
    this.#grid.selection.keepTo(rows)
    this.#grid.edits.whenStill(this.#draw)
  }

  #draw = (): void => {
    this.#headings = this.#headingsOf(this.#rows)
    this.#grid.api.setGridOption('rowData', [...this.#headings.values(), ...this.#rows])
  }

  change({ add = [], update = [], remove = [] }: RowChange): void {
    this.#grid.lateChanges.note({ add, update, remove })
    for (const fresh of update) for (const row of this.withId(fresh.id)) this.#grid.stored.renew(row, fresh)
    this.#grid.selection.renew(update.flatMap(({ id }) => this.withId(id)))
    this.tellChanged()
    const gone = new Set(remove.map(({ id }) => String(id)))
    this.#grid.selection.set(remove, false)
    if (add.length || gone.size) this.set([...add, ...this.#rows.filter(({ id }) => !gone.has(String(id)))])
  }

  tellChanged = (): unknown => this.#grid.host.dispatchEvent(new Event('rows-changed', { bubbles: true }))

  load = async (): Promise<void> => {}

  /** Groups or sorts the rows again, without a request. */
  reload = (): void => {
    this.#headings.clear()
    this.set(this.#rows)
  }

  #pathOf(row: Row): string[] {
    const { groups } = this.#grid
    return groups.columns.map((column) => groups.keyOf(row, column))
  }

  /** Groups of the first level may be open by default, but only when they first appear. */
  #headingsOf(rows: Row[]): Map<string, Row> {
    const { groups, tab } = this.#grid
    const headings = new Map<string, Row>()
    for (const row of rows) {
      const path = this.#pathOf(row)
      for (const [depth, column] of groups.columns.entries()) {
        const id = idOf(path.slice(0, depth + 1))
        if (headings.has(id)) continue
        const heading = { id, [column]: row[column], [`${column}_txt`]: row[`${column}_txt`] ?? row[column] }
        groupRows.set(heading, { column, depth })
        headings.set(id, heading)
        if (depth === 0 && tab.groups.areOpen && !this.#headings.has(id)) groups.opened.add(id)
      }
    }
    return headings
  }

  /** Arranges the sorted rows below their groups, without those of closed groups. */
  arrange = ({ nodes }: { nodes: IRowNode<Row>[] }): void => {
    const depth = this.#grid.groups.columns.length
    if (!depth) return
    const headings = new Map(nodes.flatMap((node) => (node.data ? [[String(node.data.id), node]] : [])))
    const leaves = nodes.filter(({ data }) => data && !groupRows.has(data))
    const below = (rows: IRowNode<Row>[], path: string[]): IRowNode<Row>[] => {
      if (path.length === depth) return rows
      const keyOf = ({ data }: IRowNode<Row>) => this.#pathOf(data!)[path.length]!
      return [...new Set(rows.map(keyOf))].flatMap((key) => {
        const members = rows.filter((row) => keyOf(row) === key)
        const id = idOf([...path, key])
        const heading = headings.get(id)
        if (!heading?.data) return members
        heading.data.childCount = members.length
        return [heading, ...(this.#grid.groups.opened.has(id) ? below(members, [...path, key]) : [])]
      })
    }
    nodes.splice(0, nodes.length, ...below(leaves, []))
  }

  isOpen = (group: Row): boolean => this.#grid.groups.opened.has(String(group.id))

  open = (groups: Row[]): void => this.#rearrange(groups)
  close = (groups: Row[]): void => this.#rearrange(groups)

  #rearrange(flipped: Row[]): void {
    this.#grid.api.refreshClientSideRowModel('sort')
    for (const group of flipped) this.#grid.redrawRow(group)
  }

  /** The rows of a group that pass the filters, also those of its inner groups. */
  below(group: Row): Row[] {
    const { depth = 0 } = groupRows.get(group) ?? {}
    return this.found().filter((row) => idOf(this.#pathOf(row).slice(0, depth + 1)) === group.id)
  }
}

/** Ids with a full stop, like those of the server's groups. */
const idOf = (path: string[]) => `group.${path.join('.')}`
