import type { ICellRendererParams } from 'ag-grid-community'
import { toast } from '../../../dialog/notice.ts'
import type { Row } from '../../../server/request.ts'
import type { Grid } from '../grid.ts'

interface Keys {
  ctrlKey: boolean
  metaKey: boolean
  shiftKey: boolean
}

/** The selected rows. They stay selected while the user searches for others. Their number is shown below the grid. */
export class Selection {
  readonly #grid: Grid
  readonly byId = new Map<string, Row>()
  /** The row that was clicked or ticked last, from which Shift selects. */
  #anchor: Row | undefined

  constructor(grid: Grid) {
    this.#grid = grid
  }

  get #isMultiple(): boolean {
    return this.#grid.tab.tab.rowSelection === 'multiple'
  }

  has = (row: Row): boolean => this.byId.has(String(row.id))

  get size(): number {
    return this.byId.size
  }

  /** In the order of the list. Rows that are not loaded now come last. */
  rows(): Row[] {
    const ids = [...this.#grid.rows.loaded()].filter(this.has).map(({ id }) => String(id))
    return [...new Set([...ids, ...this.byId.keys()])].flatMap((id) => this.byId.get(id) ?? [])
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
      if (!isSelected) this.byId.delete(String(row.id))
      else if (this.canHold(row)) this.byId.set(String(row.id), row)
    }
    this.draw()
  }

  /** Updates the selected rows when they were loaded again, and drops those that can't be selected any more. */
  renew(rows: Row[]): void {
    const held = this.byId.size ? rows.filter(this.has) : []
    for (const row of held) this.byId.set(String(row.id), row)
    this.set(
      held.filter((row) => !this.canHold(row)),
      false,
    )
  }

  /** Keeps only the given rows selected, because there are no others now. */
  keepTo(rows: Row[]): void {
    if (this.byId.size) this.only(rows.filter(this.has))
  }

  only(rows: Row[]): void {
    this.byId.clear()
    if (rows.length) this.set(rows, true)
    else this.draw()
  }

  /** A click selects only its row, with Ctrl also the others, with Shift all rows between. */
  click(row: Row, { ctrlKey, metaKey, shiftKey }: Keys): void {
    const { rowMultiSelectWithClick, suppressRowDeselection } = this.#grid.tab.tab
    const isFurther = this.#isMultiple && (ctrlKey || metaKey || rowMultiSelectWithClick)
    if (this.#isMultiple && shiftKey) {
      const rows = this.#between(this.#anchor ?? row, row)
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

  /** The loaded rows between two rows. */
  #between(one: Row, other: Row): Row[] {
    const { rows } = this.#grid
    const [from, to] = [rows.placeOf(one), rows.placeOf(other)]
    if (from === undefined || to === undefined) return [other]
    const length = Math.abs(to - from) + 1
    const between = Array.from({ length }, (_, place) => rows.at(Math.min(from, to) + place) ?? []).flat()
    if (between.length < length) toast('warning', 'Выделены только загруженные строки')
    return between
  }

  all = (): void => this.set([...this.#grid.rows.found()], true)

  /** The rows that a tick box selects: its own, or all of its group. */
  #behind = (row: Row): Row[] =>
    this.#grid.groups.isGroup(row) ? (this.#grid.rows.below?.(row) ?? []) : [row]

  /** The cell with a row's box. */
  readonly tickBox = ({ data }: ICellRendererParams<Row>): HTMLElement => {
    if (!data || !this.#behind(data).some(this.canHold)) return document.createElement('span')
    const box = Object.assign(document.createElement('input'), { type: 'checkbox', className: 'grid-tick' })
    box.ariaLabel = 'Выделить строку'
    // ag-grid would scroll a partly visible row, and the button would be released beside the box.
    box.addEventListener('pointerdown', (event) => event.stopPropagation())
    box.addEventListener('click', ({ shiftKey }) => this.#tick(data, box.checked, shiftKey))
    this.#mark(box, data)
    return box
  }

  #tick(row: Row, isTicked: boolean, isFurther: boolean): void {
    const rows = isFurther && isTicked ? this.#between(this.#anchor ?? row, row) : [row]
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
