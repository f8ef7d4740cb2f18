import type { ICellRendererParams } from 'ag-grid-community'
import { toast } from '../../../dialog/notice.ts'
import type { Row } from '../../../server/request.ts'
import type { Grid } from '../grid.ts'

const mostBetween = 10_000

interface Keys {
  ctrlKey: boolean
  metaKey: boolean
  shiftKey: boolean
}

/** The selected rows. They stay selected while others are looked for, and their number stands below the grid. */
export class Selection {
  readonly #grid: Grid
  readonly #rows = new Map<string, Row>()
  /** The row that was clicked or ticked last: with Shift the selection goes on from there. */
  #anchor: Row | undefined

  constructor(grid: Grid) {
    this.#grid = grid
  }

  get #isMultiple(): boolean {
    return this.#grid.tab.tab.rowSelection === 'multiple'
  }

  has = (row: Row): boolean => this.#rows.has(String(row.id))

  get size(): number {
    return this.#rows.size
  }

  /** In the list's order; those that are not loaded now come last. */
  rows(): Row[] {
    const ids = [...this.#grid.rows.loaded()].filter(this.has).map(({ id }) => String(id))
    return [...new Set([...ids, ...this.#rows.keys()])].flatMap((id) => this.#rows.get(id) ?? [])
  }

  canHold = (row: Row): boolean =>
    row.id !== '' &&
    !this.#grid.groups.isGroup(row) &&
    (this.#grid.tab.tab.isRowSelectable?.({ data: row }) ?? true)

  set(rows: Row[], isSelected: boolean): void
  set(rows: Pick<Row, 'id'>[], isSelected: false): void
  set(rows: Row[], isSelected: boolean): void {
    if (!rows.length) return
    for (const row of rows) {
      if (!isSelected) this.#rows.delete(String(row.id))
      else if (this.canHold(row)) this.#rows.set(String(row.id), row)
    }
    this.draw()
  }

  /** Rows have come anew; those that are selected are held as they are now, if they can still be selected. */
  renew(rows: Row[]): void {
    const held = this.#rows.size ? rows.filter(this.has) : []
    for (const row of held) this.#rows.set(String(row.id), row)
    this.set(
      held.filter((row) => !this.canHold(row)),
      false,
    )
  }

  /** These are all rows that there are now: others can't stay selected. */
  keepTo(rows: Row[]): void {
    if (this.#rows.size) this.only(rows.filter(this.has))
  }

  /** A reload has not brought these rows back. Nothing must happen to them unseen. */
  lose(rows: Row[]): void {
    const lost = rows.filter(this.has)
    this.set(lost, false)
    if (lost.length && this.#isMultiple)
      toast('info', `Строк, которых больше нет в списке: ${lost.length}`, 'Выделение снято')
  }

  only(rows: Row[]): void {
    this.#rows.clear()
    if (rows.length) this.set(rows, true)
    else this.draw()
  }

  /** A click selects its row alone, with Ctrl as well, with Shift all between. */
  async click(row: Row, { ctrlKey, metaKey, shiftKey }: Keys): Promise<void> {
    const { rowMultiSelectWithClick, suppressRowDeselection } = this.#grid.tab.tab
    const isFurther = this.#isMultiple && (ctrlKey || metaKey || rowMultiSelectWithClick)
    if (this.#isMultiple && shiftKey) {
      const rows = await this.#between(this.#anchor ?? row, row)
      if (suppressRowDeselection) this.set(rows, true)
      else this.only(rows)
      return
    }
    if (isFurther) this.set([row], !this.has(row) || Boolean(suppressRowDeselection))
    else this.only([row])
    this.#anchor = row
  }

  flip(row: Row): void {
    if (this.#isMultiple) this.set([row], !this.has(row))
    else this.only(this.has(row) ? [] : [row])
    this.#anchor = row
  }

  /** Rows between that have not been loaded yet are loaded first. */
  async #between(one: Row, other: Row): Promise<Row[]> {
    const { rows, visit } = this.#grid
    const [from, to] = [rows.placeOf(one), rows.placeOf(other)]
    if (from === undefined || to === undefined) return [other]
    const [first, last] = [Math.min(from, to), Math.max(from, to)]
    if (last - first >= mostBetween) {
      toast('warning', `За один раз можно выделить не больше ${mostBetween} строк`)
      return this.rows()
    }
    const between = await visit.latest('rows between', rows.load(first, last + 1))
    const isStill = rows.placeOf(one) === from && rows.placeOf(other) === to
    return isStill ? between : this.#between(one, other)
  }

  all = (): void => this.set([...this.#grid.rows.found()], true)

  /** The rows that a row's box stands for: itself, or those of its group. */
  #behind = (row: Row): Row[] =>
    this.#grid.groups.isGroup(row) ? (this.#grid.rows.below?.(row) ?? []) : [row]

  /** The cell with a row's box. */
  readonly tickBox = ({ data }: ICellRendererParams<Row>): HTMLElement => {
    if (!data || !this.#behind(data).some(this.canHold)) return document.createElement('span')
    const box = Object.assign(document.createElement('input'), { type: 'checkbox', className: 'grid-tick' })
    box.ariaLabel = 'Выделить строку'
    box.addEventListener('click', ({ shiftKey }) => this.#tick(data, box.checked, shiftKey))
    this.#mark(box, data)
    return box
  }

  async #tick(row: Row, isTicked: boolean, isFurther: boolean): Promise<void> {
    const rows = isFurther && isTicked ? await this.#between(this.#anchor ?? row, row) : [row]
    this.set(rows.flatMap(this.#behind), isTicked)
    this.#anchor = row
  }

  #mark(box: HTMLInputElement, row: Row): void {
    const behind = this.#behind(row)
    const selected = behind.filter(this.has).length
    box.checked = selected > 0 && selected === behind.length
    box.indeterminate = selected > 0 && selected < behind.length
  }

  draw(): void {
    for (const { element, row } of this.#grid.drawnRows()) {
      const isSelected = this.has(row)
      element.classList.toggle('ag-row-selected', isSelected)
      element.setAttribute('aria-selected', String(isSelected))
      const box = element.querySelector<HTMLInputElement>('.grid-tick')
      if (box) this.#mark(box, row)
    }
    this.#grid.status.draw()
  }
}
