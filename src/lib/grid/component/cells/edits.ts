import type { Column, ValueSetterParams } from 'ag-grid-community'
import { header, type Row } from '../../../server/request.ts'
import { sessionClosed } from '../../../session/session.ts'
import { oneLine } from '../../../text/one-line.ts'
import { holds } from '../../../unsaved.ts'
import type { Grid } from '../grid.ts'

/** A cell whose value has been changed. */
export interface EditedCell {
  data: Row
  column: { getColId: () => string }
  newValue?: unknown
  oldValue?: unknown
  /** Set if one of the grid's own tools has changed the cell. They change each cell by itself, without group edit. */
  by?: 'undo' | 'copy'
}

type TakenEdit = Pick<ValueSetterParams<Row>, 'data' | 'colDef' | 'column' | 'oldValue' | 'newValue'>

/**
 * Editing of cells. When an editor opens, `group-edit.ts` notes the selected rows. `take` puts the typed value into
 * the record, and `save` applies it to that row or to all noted ones. `saves.ts` sends it and shows the result.
 * `stored-rows.ts` keeps it on screen until the server has it.
 */
export class Edits {
  readonly #grid: Grid
  /** Whether the user has typed into the open editor, and whether its value is in the record already. */
  #isTyped = false
  #isTaken = false
  readonly #waiting = new Set<() => void>()

  constructor(grid: Grid) {
    this.#grid = grid
  }

  start(): void {
    const { api, visit, host, marks, stored } = this.#grid
    api.addEventListener('cellEditingStarted', ({ event }) => {
      if (event instanceof KeyboardEvent && event.key.length === 1) this.#noteTyping()
    })
    for (const type of ['input', 'change']) visit.on(host, type, () => this.isOpen() && this.#noteTyping())
    api.addEventListener('cellEditingStopped', ({ data, column, newValue }) => {
      const isSame = data && newValue !== undefined && !this.#isTaken
      if (isSame) this.#confirm(data, column, newValue)
      this.#isTyped = false
      this.#isTaken = false
      if (api.isDestroyed() || this.isOpen()) return
      for (const change of this.#waiting) {
        this.#waiting.delete(change)
        change()
      }
    })
    sessionClosed.on(() => api.stopEditing(), visit)
    // Requests under way go on without the page. Without a session the page has to be kept.
    holds(visit, () => marks.hasFailed || (stored.isAnyUnsaved && !header.uid))
    holds(visit, () => this.#isTyped || stored.isAnyUnsaved, 'work')
  }

  isOpen = (): boolean => this.#grid.api.getEditingCells().length > 0

  #noteTyping(): void {
    if (!this.#isTyped) this.#grid.rows.tellChanged?.()
    this.#isTyped = true
  }

  /** An unchanged value is still sent if it could not be saved before, or if it was typed for several rows. */
  #confirm(row: Row, column: Column, typed: unknown): void {
    const { marks, groupEdit, saves } = this.#grid
    const [field, colDef] = [column.getColId(), column.getColDef()]
    // ag-grid compares with the value at the start of the edit, but the record may have changed since.
    const edit = { data: row, column, colDef, oldValue: row[field], newValue: typed }
    if (this.#isTyped && colDef.valueSetter === this.take && this.take(edit)) return
    if (this.#isTyped && groupEdit.isWide(field)) groupEdit.save(row, field, row[field], row[field])
    else if (marks.has('err', row.id, field)) saves.send(row.id, field, row[field])
  }

  /**
   * Puts a typed value into its record at once. ag-grid would report the change later, when the page may have been
   * left.
   */
  readonly take = ({ data, colDef, column, oldValue, newValue }: TakenEdit): boolean => {
    // Numbers may come as texts, and editors have no line breaks.
    if (!colDef.field || oneLine(newValue) === oneLine(oldValue)) return false
    this.#grid.stored.keep(data)
    data[colDef.field] = newValue
    this.#isTaken = true
    this.#tell({ data, column, newValue, oldValue })
    return true
  }

  #tell(cell: EditedCell): void {
    const { data, column, by } = cell
    const before = { ...data }
    this.#grid.tab.tab.onCellValueChanged?.(cell)
    const edited = column.getColId()
    const others = Object.keys(data).filter((field) => field !== edited && data[field] !== before[field])
    const noted = this.#grid.steps.latest
    if (!others.length || by === 'undo' || noted?.id !== data.id || noted.field !== edited) return
    const of = (row: Row) => Object.fromEntries(others.map((field) => [field, row[field]]))
    noted.others = { before: of(before), after: of(data) }
  }

  /** Runs a change that moves rows as soon as no cell is being edited. */
  whenStill(change: () => void): void {
    if (this.isOpen()) this.#waiting.add(change)
    else change()
  }

  save({ data, column, newValue, oldValue, by }: EditedCell): void {
    const { rows, tab, groupEdit, steps, saves } = this.#grid
    const field = column.getColId()
    rows.tellChanged?.()
    if (tab.tab.api.groupEdit && !by) groupEdit.save(data, field, newValue, oldValue)
    else {
      if (by !== 'undo') steps.note([{ id: data.id, field, before: oldValue, after: newValue }])
      saves.send(data.id, field, newValue)
    }
  }

  /** Changes a cell as if the user had typed the value. */
  change(row: Row, field: string, value: unknown, by: 'undo' | 'copy'): void {
    const oldValue = row[field]
    this.#grid.stored.keep(row)
    row[field] = value
    this.#grid.redrawRow(row)
    const column = this.#grid.api.getColumn(field)
    if (column) this.#tell({ data: row, column, newValue: value, oldValue, by })
  }
}
