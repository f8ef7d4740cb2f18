import type { IDatasource, IGetRowsParams } from 'ag-grid-community'
import type { Row } from '../../../server/request.ts'
import { groupRows } from '../../columns/group-rows.ts'
import type { RowChange } from '../../interface.ts'
import type { ListRequest, RowSource } from '../../source.ts'
import type { Grid } from '../grid.ts'
import { firstRequest, isAskedAtOnce } from './first-request.ts'
import type { Block, LoadedBlock } from './level.ts'
import type { GridRows } from './rows.ts'
import { RowStore } from './store.ts'

const usualBlockSize = 500
/** The component's own blocks are small: it gets them from ours at once, and redraws them all when rows move. */
export const componentBlocks = { cacheBlockSize: 100, maxBlocksInCache: 8 }
/** Rows that the component may draw together. */
const neighbourhood = 100

const matchesNothing = ({ filterModel }: ListRequest) =>
  Object.values(filterModel).some(({ filterType, values }) => filterType === 'set' && values?.length === 0)

/** Rows that the server gives block by block. */
export class ServerRows implements GridRows, IDatasource {
  source: RowSource
  blockSize = usualBlockSize
  readonly #grid: Grid
  readonly #twins = new WeakSet<Row>()
  #store: RowStore
  #request = ''
  #records = 0
  /** The first block, asked for before the component stands; the component hears of its failure. */
  #begun: Promise<unknown> | undefined
  #isWaitingToRedraw = false

  constructor(grid: Grid, source: RowSource) {
    this.#grid = grid
    this.source = source
    this.#store = this.#startAnew(firstRequest(grid.tab))
    if (!isAskedAtOnce(grid.tab)) return
    this.#begun = this.load(0)
    this.#begun.catch(() => {})
  }

  start(): void {
    const { api } = this.#grid
    api.setGridOption('datasource', this)
    api.addEventListener('cellEditingStopped', () => this.#isWaitingToRedraw && this.#redraw())
  }

  /** Answers the component always: it waits for two blocks at most, and for ever. */
  getRows = async ({ startRow, endRow, successCallback, failCallback }: IGetRowsParams): Promise<void> => {
    // The component asks in a later task, when the page may have been left.
    if (this.#grid.api.isDestroyed()) return
    const store = this.#current()
    const isFirst = store.height === undefined && startRow === 0
    try {
      await this.#begun
      const rows = await store.rows(startRow, endRow)
      this.#tellTwinsApart(store, startRow, endRow)
      successCallback(rows, store.height)
      if (store !== this.#store || this.#grid.api.isDestroyed()) return
      this.#grid.loading.show('shown')
      if (!this.#grid.groups.openAsBefore(rows, isFirst)) this.#grid.remembered.comeBack()
      if (startRow === 0 && JSON.stringify(this.#grid.request()) === this.#request) this.#grid.tab.loaded?.()
    } catch (failure) {
      this.#begun = undefined
      failCallback()
      if (store === this.#store) this.#grid.loading.show('failed')
      throw failure
    }
  }

  #current(): RowStore {
    const request = this.#grid.request()
    return JSON.stringify(request) === this.#request ? this.#store : this.#startAnew(request)
  }

  #startAnew(request: ListRequest): RowStore {
    const store: RowStore = new RowStore((block) => this.#loadBlock(store, request, block), this.blockSize)
    this.#request = JSON.stringify(request)
    this.#store = store
    return store
  }

  async #loadBlock(store: RowStore, request: ListRequest, block: Block): Promise<LoadedBlock> {
    const grid = this.#grid
    const isTop = block.groupKeys.length === 0
    if (matchesNothing(request)) {
      grid.status.count(0, this.#records, request.rowGroupCols.length > 0)
      return { rows: [], count: 0 }
    }
    grid.loading.show(store.height === undefined ? 'asked' : 'loading')
    const { reply, current } = await grid.lateChanges.during(
      this.source.ask({ ...request, ...block }, grid.furtherFields(), grid.visit),
    )
    const rows = (reply.rows ?? []).map((row) => current(row) ?? row)
    const removed = rows.filter((row) => !current(row))
    const [records, found] = [Number(reply.records ?? 0), Number(reply.recordsFiltered ?? 0)]
    if (store.height === undefined) store.dropAdded(rows)
    grid.edits.keepIn(rows)
    grid.selection.renew(rows)
    const column = request.rowGroupCols[block.groupKeys.length]?.id
    if (column) for (const row of rows) groupRows.set(row, { column, depth: block.groupKeys.length })
    if (isTop && store === this.#store) {
      this.#records = records
      grid.status.count(found - removed.length, records - removed.length, column !== undefined)
    }
    return { rows, count: found, removed }
  }

  /** A list that moves on the server between two blocks brings a row twice; the component must not mix them up. */
  #tellTwinsApart(store: RowStore, from: number, to: number): void {
    const seen = new Map<string, Row>()
    for (let index = Math.max(0, from - neighbourhood); index < to + neighbourhood; index++) {
      const row = store.at(index)
      if (!row || this.#twins.has(row)) continue
      if (seen.has(String(row.id))) this.#twins.add(row)
      else seen.set(String(row.id), row)
    }
  }

  keyOf = (row: Row): string => (this.#twins.has(row) ? `${row.id} again` : String(row.id))

  load = (index: number): Promise<unknown> => this.#store.rows(index, index + 1)

  at = (index: number): Row | undefined => this.#store.at(index)
  loaded = (): Iterable<Row> => this.#store.loaded()
  withId = (id: unknown): Row[] => this.#store.withId(id)

  change({ add = [], update = [], remove = [] }: RowChange): void {
    this.#grid.lateChanges.note({ add, update, remove })
    for (const fresh of update) for (const row of this.withId(fresh.id)) this.#grid.edits.renew(row, fresh)
    this.#grid.selection.renew(update.flatMap(({ id }) => this.withId(id)))
    const gone = remove.filter(({ id }) => this.#store.remove(id))
    this.#grid.selection.set(remove, false)
    this.#store.add(add)
    if ((!gone.length && !add.length) || this.#store.height === undefined) return
    this.#grid.status.countOn(add.length - gone.length)
    this.#redraw()
  }

  fetch = (): void => this.reload(true)

  reload(fromTop: boolean): void {
    this.#request = ''
    const { api } = this.#grid
    if (fromTop && api.getDisplayedRowCount()) {
      api.ensureIndexVisible(0, 'top')
      api.setRowCount(Math.min(componentBlocks.cacheBlockSize, api.getDisplayedRowCount()), true)
    }
    api.refreshInfiniteCache()
  }

  async open(groups: Row[]): Promise<void> {
    const key = (group: Row) => this.#grid.groups.keyOf(group)
    await Promise.all(groups.map((group) => this.#store.open(group, key(group))))
    this.#redraw()
  }

  close(groups: Row[]): void {
    for (const group of groups) this.#store.close(group)
    this.#redraw()
  }

  isOpen = (group: Row): boolean => this.#store.isOpen(group)

  /** Rows have moved: the component takes them anew. While a cell is being edited they keep their places. */
  #redraw(): void {
    const { api } = this.#grid
    this.#isWaitingToRedraw = api.getEditingCells().length > 0
    if (this.#isWaitingToRedraw) return
    api.setRowCount(this.#store.height ?? 0, true)
    api.refreshInfiniteCache()
  }
}
