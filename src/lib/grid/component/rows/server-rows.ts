import type { IDatasource, IGetRowsParams } from 'ag-grid-community'
import type { Fields } from '../../../server/fields.ts'
import { isSessionEnd, type Row } from '../../../server/request.ts'
import { groupRows } from '../../columns/group-rows.ts'
import type { RowChange } from '../../interface.ts'
import type { BlockRequest, ListRequest, RowSource } from '../../source.ts'
import type { Grid } from '../grid.ts'
import { firstRequest, isAskedAtOnce } from './first-request.ts'
import type { LoadBlock, LoadedBlock } from './level.ts'
import type { GridRows } from './rows.ts'
import { RowStore } from './store.ts'

const usualBlockSize = 500
/** ag-grid gets small blocks from ours without a request, and renders them all again when rows move. */
export const componentBlocks = { cacheBlockSize: 100, maxBlocksInCache: 8 }
/** The distance within which ag-grid may render two rows at the same time. */
const neighbourhood = 100

const matchesNothing = ({ filterModel }: ListRequest) =>
  Object.values(filterModel).some(({ filterType, values }) => filterType === 'set' && values?.length === 0)

/** One request for the list (filters, order, groups, search), and the rows that answer it. */
interface Listing {
  /** Filters, order and groups as text. When they change ag-grid renders all rows again. */
  request: string
  /** What else was sent, such as the quick search, as text. */
  scope: string
  store: RowStore
  /** Its first rows were not on screen yet. */
  isNew: boolean
}

/** Rows that ag-grid is waiting for. */
interface Asked {
  listing: Listing
  from: number
  to: number
}

/** Rows that are loaded from the server in blocks. */
export class ServerRows implements GridRows, IDatasource {
  source: RowSource
  blockSize = usualBlockSize
  readonly #grid: Grid
  readonly #twins = new WeakSet<Row>()
  /** The listing on screen, and the one that replaces it when its rows have arrived. */
  #shown: Listing
  #next: Listing | undefined
  #records = 0
  /** The first block, requested while ag-grid is being set up. ag-grid hears of its failure. */
  #begun: Promise<unknown> | undefined
  #isStarted = false
  #hasFailed = false
  /** Functions that end ag-grid's waiting for a block. It waits for two blocks at most. */
  readonly #waiting = new Map<() => void, Asked>()
  /** New rows that are put on top as soon as no cell is being edited. */
  #arriving: Row[] = []

  constructor(grid: Grid, source: RowSource) {
    this.#grid = grid
    this.source = source
    this.#shown = this.#listing(firstRequest(grid.tab))
    if (!isAskedAtOnce(grid.tab)) return
    this.#begun = this.load(0)
    this.#begun.catch(() => {})
  }

  start(): void {
    const { api } = this.#grid
    this.#isStarted = true
    if (!this.#begun) this.#shown = this.#listing(this.#grid.request())
    api.setGridOption('datasource', this)
    for (const type of ['filterChanged', 'sortChanged'] as const)
      api.addEventListener(type, () => this.#goOn(({ listing }) => !this.#isAnswering(listing)))
    api.addEventListener('bodyScrollEnd', this.#leavePassed)
  }

  /** Always answers ag-grid, which would otherwise wait for ever. */
  getRows = async (asked: IGetRowsParams): Promise<void> => {
    const { startRow, endRow, failCallback } = asked
    const { api, edits, focus, loading, groups, remembered, tab } = this.#grid
    // ag-grid asks a little later, when the page may have been left.
    if (api.isDestroyed()) return
    const listing = this.#asked()
    const { store } = listing
    this.#waiting.set(failCallback, { listing, from: startRow, to: endRow })
    try {
      await this.#begun
      if (!store.has(startRow, endRow) && this.#isDrawn(startRow, endRow)) {
        // Rows that have moved must not stay in their old places until the others have arrived.
        this.#give(asked, store, store.present(startRow, endRow))
        focus.follow()
      }
      const rows = await store.rows(startRow, endRow)
      const isTaken = this.#give(asked, store, rows)
      if (listing !== this.#shown || api.isDestroyed()) return
      if (!isTaken) return edits.whenStill(this.#refresh)
      focus.follow()
      if (!this.#next) loading.show(this.#hasFailed ? 'failed' : 'shown')
      const isFirst = listing.isNew && startRow === 0
      if (isFirst) listing.isNew = false
      if (!groups.openAsBefore(rows, isFirst)) remembered.comeBack()
      if (startRow === 0 && !this.#next && this.#isAnswering(listing)) tab.loaded?.()
    } catch (failure) {
      this.#begun = undefined
      if (this.#waiting.delete(failCallback)) failCallback()
      const isTold = this.#hasFailed
      if (listing === this.#shown) this.#fail()
      if (!isTold || isSessionEnd(failure)) throw failure
    }
  }

  /** Passes rows to ag-grid; false if it no longer waits for them, or must not render them yet. */
  #give(asked: IGetRowsParams, store: RowStore, rows: (Row | undefined)[]): boolean {
    const { startRow, endRow, successCallback, failCallback } = asked
    const { edits, selection } = this.#grid
    if (!this.#waiting.delete(failCallback)) return false
    if (edits.isOpen() && this.#isDrawn(startRow, endRow)) {
      // An editor was opened in a row that has moved but was not rendered again.
      failCallback()
      edits.whenStill(this.#refresh)
      return false
    }
    this.#tellTwinsApart(store, startRow, endRow)
    successCallback(rows, store.height)
    // ag-grid puts other records into the elements of selected rows.
    if (selection.size) selection.draw()
    return true
  }

  /** Whether ag-grid has rendered rows at these places before. */
  #isDrawn(from: number, to: number): boolean {
    for (let index = from; index < to; index++) if (this.#grid.shownAt(index)) return true
    return false
  }

  #isAnswering = ({ request }: Listing) => JSON.stringify(this.#grid.request()) === request

  /**
   * The listing for the present request. After a change of filter or order ag-grid shows no old rows, so the new
   * listing replaces the old one at once.
   */
  #asked(): Listing {
    if (!this.#isAnswering(this.#shown)) {
      const isOnItsWay = this.#next && this.#isAnswering(this.#next)
      this.#put(isOnItsWay ? this.#next! : this.#listing(this.#grid.request()))
    }
    return this.#shown
  }

  #listing(request: ListRequest): Listing {
    const search = this.#grid.quickSearch()
    const load: LoadBlock = (block) => this.#loadBlock(store, { ...request, ...block }, search)
    const store = new RowStore(load, this.blockSize)
    const scope = JSON.stringify([this.source.data?.(), search])
    return { request: JSON.stringify(request), scope, store, isNew: true }
  }

  #put(listing: Listing): void {
    const { ranges, stored } = this.#grid
    this.#untickGone(this.#shown, listing)
    this.#shown = listing
    this.#next = undefined
    this.#hasFailed = false
    stored.keepIn(listing.store.loaded())
    ranges.clear()
  }

  #fail(): void {
    this.#hasFailed = true
    this.#grid.loading.show('failed')
  }

  /** Deselects rows that are missing after the whole list was loaded again. */
  #untickGone(before: Listing, now: Listing): void {
    const isSame = now.request === before.request && now.scope === before.scope
    if (!isSame || this.#grid.groups.columns.length || !now.store.isWhole) return
    const ids = new Set([...now.store.loaded()].map(({ id }) => String(id)))
    this.#grid.selection.set(
      [...before.store.loaded()].filter(({ id }) => !ids.has(String(id))),
      false,
    )
  }

  async #loadBlock(store: RowStore, request: BlockRequest, search: Fields): Promise<LoadedBlock> {
    const grid = this.#grid
    const isTop = request.groupKeys.length === 0
    if (matchesNothing(request)) {
      grid.status.count(0, this.#records, request.rowGroupCols.length > 0)
      return { rows: [], count: 0 }
    }
    grid.loading.show(store.height === undefined ? 'asked' : 'loading')
    const { reply, current } = await grid.lateChanges.during(this.source.ask(request, search, grid.visit))
    const rows = (reply.rows ?? []).map((row) => current(row) ?? row)
    const removed = rows.filter((row) => !current(row))
    const [records, found] = [Number(reply.records ?? 0), Number(reply.recordsFiltered ?? 0)]
    if (store.height === undefined) store.dropAdded(rows)
    grid.stored.keepIn(rows)
    grid.selection.renew(rows)
    const column = request.rowGroupCols[request.groupKeys.length]?.id
    if (column) for (const row of rows) groupRows.set(row, { column, depth: request.groupKeys.length })
    if (isTop && (this.#next ?? this.#shown).store === store) {
      this.#records = records
      grid.status.count(found - removed.length, records - removed.length, column !== undefined)
    }
    return { rows, count: found, removed }
  }

  /**
   * If rows move on the server between two requests, one may come twice. ag-grid needs different keys for the copies.
   */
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

  load = (place: number): Promise<Row[]> => this.#shown.store.rows(place, place + 1)
  at = (index: number): Row | undefined => this.#shown.store.at(index)
  placeOf = ({ id }: Row): number | undefined => this.#shown.store.placeOf(id)
  loaded = (): Iterable<Row> => this.#shown.store.loaded()
  found = this.loaded

  withId = (id: unknown): Row[] => [
    ...this.#shown.store.withId(id),
    ...(this.#next?.store.withId(id) ?? []),
    ...this.#arriving.filter((row) => String(row.id) === String(id)),
  ]

  change({ add = [], update = [], remove = [] }: RowChange): void {
    const { lateChanges, edits, selection, stored } = this.#grid
    lateChanges.note({ add, update, remove })
    for (const fresh of update) for (const row of this.withId(fresh.id)) stored.renew(row, fresh)
    selection.renew(update.flatMap(({ id }) => this.withId(id)))
    selection.set(remove, false)
    this.#arriving.push(...add)
    if (add.length || remove.length) edits.whenStill(() => this.#takeInAndOut(add, remove))
  }

  #takeInAndOut(add: Row[], remove: Pick<Row, 'id'>[]): void {
    const { store } = this.#shown
    const gone = remove.filter(({ id }) => store.remove(id))
    for (const { id } of remove) this.#next?.store.remove(id)
    store.add(add)
    this.#next?.store.add(add)
    this.#arriving = this.#arriving.filter((row) => !add.includes(row))
    if ((!gone.length && !add.length) || store.height === undefined) return
    this.#grid.status.countOn(add.length - gone.length)
    this.#redraw()
  }

  fetch = (): Promise<void> => this.reload(true)

  /** The old rows stay on screen until the new ones have arrived, and also if that fails. */
  async reload(fromTop: boolean): Promise<void> {
    const { api, visit, edits } = this.#grid
    if (!this.#isStarted) return
    const asked = this.#shown
    // Several changes of filters in a row make one request.
    await visit.latest('reload', new Promise((resolve) => setTimeout(resolve)))
    if (this.#shown !== asked && this.#shown.isNew) return
    const listing = this.#listing(this.#grid.request())
    this.#next = listing
    const first = fromTop ? 0 : Math.max(0, api.getFirstDisplayedRowIndex())
    const last = fromTop ? componentBlocks.cacheBlockSize : api.getLastDisplayedRowIndex() + 1
    try {
      await listing.store.rows(first, Math.max(first + 1, last))
    } catch (failure) {
      if (this.#next !== listing) return
      this.#next = undefined
      this.#fail()
      throw failure
    }
    if (visit.alive) edits.whenStill(() => this.#show(listing, fromTop))
  }

  #show(listing: Listing, fromTop: boolean): void {
    const { api } = this.#grid
    if (listing !== this.#next && listing !== this.#shown) return
    if (listing === this.#next) this.#put(listing)
    if (fromTop && api.getDisplayedRowCount()) {
      api.ensureIndexVisible(0, 'top')
      api.setRowCount(Math.min(componentBlocks.cacheBlockSize, api.getDisplayedRowCount()), true)
    }
    this.#refresh()
  }

  async open(groups: Row[]): Promise<void> {
    const { store } = this.#shown
    const ready = await Promise.all(groups.map((group) => store.load(group, this.#grid.groups.keyOf(group))))
    this.#grid.edits.whenStill(() => {
      for (const open of ready) open()
      this.#redraw()
    })
  }

  close(groups: Row[]): void {
    for (const group of groups) this.#shown.store.close(group)
    this.#redraw()
  }

  isOpen = (group: Row): boolean => this.#shown.store.isOpen(group)

  /** Rows have moved: ag-grid renders them all again. */
  #redraw(): void {
    const { api, ranges } = this.#grid
    ranges.clear()
    api.setRowCount(this.#shown.store.height ?? 0, true)
    this.#refresh()
  }

  #refresh = (): void => {
    this.#grid.api.refreshInfiniteCache()
    this.#goOn(() => true)
  }

  /** Ends ag-grid's waiting for blocks that are out of date. */
  #goOn(isOver: (asked: Asked) => boolean): void {
    for (const [goOn, asked] of this.#waiting)
      if (isOver(asked)) {
        this.#waiting.delete(goOn)
        goOn()
      }
  }

  /** Ends the waiting for rows that the user has scrolled past, so that the visible ones come first. */
  #leavePassed = (): void => {
    const { api } = this.#grid
    const [first, last] = [api.getFirstDisplayedRowIndex(), api.getLastDisplayedRowIndex()]
    this.#goOn(({ from, to }) => to <= first || from > last)
  }
}
