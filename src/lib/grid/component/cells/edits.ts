import { GConf } from '../../../config.ts'
import { tell } from '../../../dialog/question.ts'
import { accepted, header, type Reply, type Row, send } from '../../../server/request.ts'
import { severalColumns } from '../../interface.ts'
import type { Grid } from '../grid.ts'

/** A cell whose value has been changed. */
export interface EditedCell {
  data: Row
  column: { getColId: () => string }
  newValue?: unknown
  oldValue?: unknown
  /** Changed by the grid's own tools; these save each cell by itself. */
  by?: 'undo' | 'copy'
}

interface Change {
  id: Row['id']
  field: string
  before: unknown
  after: unknown
}

const mostSteps = 20

type Value = string | number | boolean | null

const sentFields = (value: unknown): Value => (value === undefined ? null : (value as Value))

/** The cells that the user edits, on their way to the server, and the steps back. */
export class Edits {
  readonly #grid: Grid
  /** The row's last save: the next one waits for it, since each reply brings the whole row. */
  readonly #lastSave = new Map<string, Promise<unknown>>()
  /** The newest value of each cell that is not saved, by row and field. It stays in the grid, whatever the server sends. */
  readonly #unsaved = new Map<string, Map<string, { value: unknown }>>()
  #holdsPage = false
  readonly #done: Change[][] = []
  readonly #undone: Change[][] = []

  constructor(grid: Grid) {
    this.#grid = grid
  }

  start(): void {
    const { api, visit, marks } = this.#grid
    // An edit that leaves the value as it is sends it again when it could not be saved before.
    api.addEventListener('cellEditingStopped', ({ data, column, newValue, valueChanged }) => {
      const field = column.getColId()
      const isConfirmed = newValue !== undefined && !valueChanged
      if (data && isConfirmed && marks.has('err', data.id, field)) this.#send(data.id, field, data[field])
    })
    visit.on(window, 'beforeunload', (event) => this.#isAnyUnsaved() && event.preventDefault())
  }

  #isAnyUnsaved = () => [...this.#unsaved.values()].some((cells) => cells.size > 0)

  /** A value that the server did not take keeps the user from leaving the page unasked. */
  #holdPage(isHeld: boolean): void {
    if (!this.#grid.visit.alive || this.#holdsPage === isHeld) return
    this.#holdsPage = isHeld
    GConf.ConfBack = isHeld
  }

  /** An edit begins: with group edit on it will go to the rows that are selected now. */
  noteRange(column: string): void {
    const { api: own } = this.#grid.tab.tab
    if (own.groupEdit) own.sellRanges = { [column]: this.#grid.ranges.idsIn(column) }
  }

  save({ data, column, newValue, oldValue, by }: EditedCell): void {
    const field = column.getColId()
    if (this.#grid.tab.tab.api.groupEdit && !by) this.#saveForAll(data, field, newValue, oldValue)
    else {
      if (by !== 'undo') this.#note([{ id: data.id, field, before: oldValue, after: newValue }])
      this.#send(data.id, field, newValue)
    }
  }

  /** The value goes to every row that was selected in the column; when it goes nowhere, it is taken back. */
  #saveForAll(row: Row, field: string, value: unknown, before: unknown): void {
    const { api: own } = this.#grid.tab.tab
    const noted = own.sellRanges[field]
    const ids = noted?.length ? noted : this.#grid.ranges.idsIn(field)
    if (ids === severalColumns || !ids.length) {
      row[field] = before
      this.#grid.redrawRow(row)
      if (ids === severalColumns) tell('error', 'Ошибка!', 'Выделены разные столбцы')
      return
    }
    const valueBefore = (id: string) =>
      id === String(row.id) ? before : this.#grid.rows.withId(id)[0]?.[field]
    this.#note(ids.map((id) => ({ id, field, before: valueBefore(id), after: value })))
    for (const id of ids) this.#send(id, field, value, { NoErr: true })
  }

  async #send(id: Row['id'], field: string, value: unknown, more = {}): Promise<void> {
    const { marks, visit, tab } = this.#grid
    if (!tab.tab.api.editURL) return
    const key = String(id)
    const before = this.#lastSave.get(key)
    const unsaved = this.#unsaved.get(key) ?? new Map<string, { value: unknown }>()
    const edit = { value }
    this.#unsaved.set(key, unsaved.set(field, edit))
    marks.set(id, field, 'send')
    if (before) this.#holdPage(true)
    const { uid } = header
    const saving = Promise.resolve(before)
      .catch(() => {})
      .then(() => send(tab.tab.api.editURL, { field, id, val: sentFields(value), ...more }, { by: uid }))
      .then(accepted)
    this.#lastSave.set(key, saving)
    try {
      const reply = await saving
      if (unsaved.get(field) === edit) unsaved.delete(field)
      if (!visit.alive) return
      if (!this.#isAnyUnsaved()) this.#holdPage(false)
      this.apply(reply, id, field)
    } catch (failure) {
      // Told also when the list has been left meanwhile.
      if (visit.alive && unsaved.get(field) === edit) {
        marks.set(id, field, 'err')
        this.#holdPage(true)
      }
      throw failure
    } finally {
      if (this.#lastSave.get(key) === saving) this.#lastSave.delete(key)
    }
  }

  #typedInto(id: Row['id']): Record<string, unknown> {
    const cells = this.#unsaved.get(String(id)) ?? []
    return Object.fromEntries([...cells].map(([field, { value }]) => [field, value]))
  }

  /** Rows have come anew: what was typed into them and not saved is still there. */
  keepIn(rows: Row[]): void {
    if (this.#unsaved.size) for (const row of rows) Object.assign(row, this.#typedInto(row.id))
  }

  /** Puts a record's new state into the row that shows it; fields that it lacks are gone. */
  renew(row: Row, fresh: Row): void {
    const now = { ...fresh, ...this.#typedInto(row.id) }
    for (const field of Object.keys(row)) if (!(field in now)) delete row[field]
    Object.assign(row, now)
    this.#grid.redrawRow(row)
  }

  /** Puts the saved row into the grid, and lights up what it changed. */
  apply({ rows: [saved] = [] }: Reply, id: Row['id'], edited: string): void {
    const { marks, rows } = this.#grid
    const unsaved = this.#unsaved.get(String(id)) ?? new Map()
    const isNews = (row: Row, field: string) =>
      !unsaved.has(field) &&
      field in row &&
      (field === edited || String(row[field]) !== String(saved?.[field]))
    const row = saved && rows.withId(id)[0]
    const changed = row ? Object.keys(saved).filter((field) => isNews(row, field)) : []
    if (saved) this.#grid.lateChanges.note({ update: [saved] })
    if (saved) for (const shown of rows.withId(id)) this.renew(shown, saved)
    if (!unsaved.has(edited)) marks.set(id, edited, undefined)
    for (const field of changed) marks.set(id, field, 'ok')
  }

  /** Changes a cell as if the user had typed the value. */
  change(row: Row, field: string, value: unknown, by: 'undo' | 'copy'): void {
    const oldValue = row[field]
    row[field] = value
    this.#grid.redrawRow(row)
    const column = this.#grid.api.getColumn(field)
    if (column) this.#grid.tab.tab.onCellValueChanged?.({ data: row, column, newValue: value, oldValue, by })
  }

  #note(step: Change[]): void {
    this.#done.push(step)
    if (this.#done.length > mostSteps) this.#done.shift()
    this.#undone.length = 0
  }

  undo = (): void => this.#step(this.#done, this.#undone, 'before')
  redo = (): void => this.#step(this.#undone, this.#done, 'after')

  /** A row that is no longer loaded is set right on the server all the same. */
  #step(from: Change[][], to: Change[][], which: 'before' | 'after'): void {
    const step = from.pop()
    if (!step) return
    to.push(step)
    for (const { id, field, [which]: value } of step) {
      const [row] = this.#grid.rows.withId(id)
      if (row) this.change(row, field, value, 'undo')
      else this.#send(id, field, value)
    }
    const [{ id, field } = {}] = step
    const place = this.#grid.api.getRowNode(String(id))?.rowIndex
    if (field && typeof place === 'number') {
      this.#grid.api.ensureIndexVisible(place)
      this.#grid.api.setFocusedCell(place, field)
    }
  }
}
