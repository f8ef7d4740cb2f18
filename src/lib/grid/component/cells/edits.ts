import type { Column, ValueSetterParams } from 'ag-grid-community'
import { tellLost } from '../../../dialog/lost.ts'
import { toast } from '../../../dialog/notice.ts'
import { tell } from '../../../dialog/question.ts'
import { failedFields } from '../../../dialog/unsaved.ts'
import { failureText } from '../../../server/failure.ts'
import {
  accepted,
  header,
  isRefusal,
  isSessionEnd,
  type Reply,
  RequestFailure,
  type Row,
  send,
} from '../../../server/request.ts'
import { unanswered } from '../../../server/unanswered.ts'
import { sessionClosed } from '../../../session/session.ts'
import { oneLine } from '../../../text/one-line.ts'
import { severalColumns } from '../../interface.ts'
import type { Grid } from '../grid.ts'
import { editorOf, headingOf, recordName, textIn } from './cells.ts'

/** A cell whose value has been changed. */
export interface EditedCell {
  data: Row
  column: { getColId: () => string }
  newValue?: unknown
  oldValue?: unknown
  /** Changed by the grid's own tools; these save each cell by itself. */
  by?: 'undo' | 'copy'
}

type TakenEdit = Pick<ValueSetterParams<Row>, 'data' | 'colDef' | 'column' | 'oldValue' | 'newValue'>

export const othersStay = 'Незагруженные строки остались прежними'

type Value = string | number | boolean | null

const sentFields = (value: unknown): Value => (value === undefined ? null : (value as Value))

/** The cells that the user edits, on their way to the server. */
export class Edits {
  readonly #grid: Grid
  /** The row's last save: the next one waits for it, since each reply brings the whole row. */
  readonly #lastSave = new Map<string, Promise<unknown>>()
  /** The newest value of each cell that is not saved, by row and field. It stays in the grid, whatever the server sends. */
  readonly #unsaved = new Map<string, Map<string, { value: unknown }>>()
  /** Edited rows as the server has them. */
  readonly #stored = new WeakMap<Row, Row>()
  /** Cells whose last save was neither confirmed nor refused, by row and field: what the server has is unknown. */
  readonly #uncertain = new Set<string>()
  /** The rows that a group edit was begun for are all loaded. */
  #isRangeLoaded = true
  /** The open editor has been typed into, and its value has been taken. */
  #isTyped = false
  #isTaken = false
  readonly #waiting = new Set<() => void>()

  constructor(grid: Grid) {
    this.#grid = grid
  }

  start(): void {
    const { api, visit, host } = this.#grid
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
    visit.onEnd(() => this.#holdPage(false))
    // The page waits behind the lock screen with what was being typed.
    sessionClosed.on(() => {
      api.stopEditing()
      if (this.#isAnyUnsaved()) this.#holdPage(true)
    }, visit)
    visit.on(
      window,
      'beforeunload',
      (event) => (this.#isTyped || this.#isAnyUnsaved()) && event.preventDefault(),
    )
  }

  isOpen = (): boolean => this.#grid.api.getEditingCells().length > 0

  #noteTyping(): void {
    if (!this.#isTyped) this.#grid.rows.tellChanged?.()
    this.#isTyped = true
  }

  /** An edit that leaves the value as it is sends it when it could not be saved before, or when it was typed for several rows. */
  #confirm(row: Row, column: Column, typed: unknown): void {
    const { marks, tab } = this.#grid
    const [field, colDef] = [column.getColId(), column.getColDef()]
    // ag-grid compares with what stood there at first, and the record has changed since.
    const edit = { data: row, column, colDef, oldValue: row[field], newValue: typed }
    if (this.#isTyped && colDef.valueSetter === this.take && this.take(edit)) return
    const { groupEdit, sellRanges } = tab.tab.api
    const isForAll = groupEdit && this.#isTyped && (sellRanges[field]?.length ?? 0) > 1
    if (isForAll) this.#saveForAll(row, field, row[field], row[field])
    else if (marks.has('err', row.id, field)) this.send(row.id, field, row[field])
  }

  /**
   * Puts an editor's value into the record in which the edit was begun. ag-grid would tell of it in a later
   * task only, when the page may have been left.
   */
  readonly take = ({ data, colDef, column, oldValue, newValue }: TakenEdit): boolean => {
    // The server may send a number as a text, and an editor has no line breaks.
    if (!colDef.field || oneLine(newValue) === oneLine(oldValue)) return false
    this.#keepStored(data)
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

  #isAnyUnsaved = () => [...this.#unsaved.values()].some((cells) => cells.size > 0)

  /** A value that the server did not take keeps the user from leaving the page unasked. */
  #holdPage(isHeld: boolean): void {
    const { visit, host } = this.#grid
    if (isHeld && visit.alive) failedFields.add(host)
    else failedFields.delete(host)
  }

  /** Rows keep their places while a cell is being edited; a change that moves them waits for its end. */
  whenStill(change: () => void): void {
    if (this.isOpen()) this.#waiting.add(change)
    else change()
  }

  /** An edit begins: with group edit on it will go to the rows that are selected now. */
  noteRange(column: string): void {
    const { tab, ranges } = this.#grid
    const { api: own } = tab.tab
    ranges.followFocus()
    if (!own.groupEdit) return
    own.sellRanges = { [column]: ranges.idsIn(column) }
    this.#isRangeLoaded = ranges.isLoaded
  }

  save({ data, column, newValue, oldValue, by }: EditedCell): void {
    const field = column.getColId()
    this.#grid.rows.tellChanged?.()
    if (this.#grid.tab.tab.api.groupEdit && !by) this.#saveForAll(data, field, newValue, oldValue)
    else {
      if (by !== 'undo') this.#grid.steps.note([{ id: data.id, field, before: oldValue, after: newValue }])
      this.send(data.id, field, newValue)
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
    this.#grid.steps.note(ids.map((id) => ({ id, field, before: valueBefore(id), after: value })))
    for (const id of ids) {
      for (const shown of this.#grid.rows.withId(id)) {
        this.#keepStored(shown)
        shown[field] = value
      }
      this.send(id, field, value, { NoErr: true })
    }
    if (!this.#isRangeLoaded) toast('warning', othersStay, 'Изменено не всё')
  }

  async send(id: Row['id'], field: string, value: unknown, more = {}): Promise<void> {
    const { marks, visit, tab, rows } = this.#grid
    if (!tab.tab.api.editURL) return
    const key = String(id)
    const before = this.#lastSave.get(key)
    const unsaved = this.#unsaved.get(key) ?? new Map<string, { value: unknown }>()
    const edit = { value }
    this.#unsaved.set(key, unsaved.set(field, edit))
    marks.set(id, field, 'send')
    if (before) this.#holdPage(true)
    const { uid } = header
    const { name, typed } = this.#named(id, field)
    const saving = Promise.resolve(before)
      .catch(() => {})
      .then(() => send(tab.tab.api.editURL, { field, id, val: sentFields(value), ...more }, { by: uid }))
      .then(accepted)
    this.#lastSave.set(key, saving)
    try {
      const reply = await saving
      this.#uncertain.delete(`${key} ${field}`)
      if (unsaved.get(field) === edit) unsaved.delete(field)
      if (!visit.alive) return
      for (const row of rows.withId(id)) Object.assign(this.#stored.get(row) ?? row, { [field]: value })
      if (!this.#isAnyUnsaved()) this.#holdPage(false)
      this.apply(reply, id, field)
    } catch (failure) {
      const isRefused = failure instanceof RequestFailure && isRefusal(failure.reply)
      if (!isRefused) this.#uncertain.add(`${key} ${field}`)
      // A newer value of the cell has an answer of its own.
      const isNewest = unsaved.get(field) === edit
      // Taken back, and refused as well: the server still has this value.
      const isStored = isRefused && this.#isStored(id, field, value)
      if (visit.alive && isNewest) {
        if (isStored) unsaved.delete(field)
        marks.set(id, field, isStored ? undefined : 'err')
        this.#holdPage(this.#isAnyUnsaved())
      }
      // Once the list is left, nobody would see the mark.
      if (!visit.alive && isNewest && !isStored) tellLost(name, typed, failureText(failure, ''))
      if (visit.alive || isSessionEnd(failure)) throw failure
    } finally {
      if (this.#lastSave.get(key) === saving) this.#lastSave.delete(key)
      // The page that the user has gone to may have read the record before.
      if (!visit.alive && !this.#lastSave.size) unanswered.tell()
    }
  }

  /** A cell for people. The row has no name yet for what was chosen from a list of the server's. */
  #named(id: Row['id'], field: string): { name: string; typed: string } {
    const column = this.#grid.api.getColumn(field)
    const [row] = this.#grid.rows.withId(id)
    if (!column || !row) return { name: `запись № ${id}`, typed: '' }
    const editor = editorOf(column)
    return {
      name: `${headingOf(column)} (${recordName(this.#grid, row, column)})`,
      typed: editor && 'path' in editor ? '' : textIn(this.#grid, row, column),
    }
  }

  #isStored(id: Row['id'], field: string, value: unknown): boolean {
    const [row] = this.#grid.rows.withId(id)
    const stored = row && this.#stored.get(row)
    return !this.#uncertain.has(`${id} ${field}`) && !!stored && oneLine(stored[field]) === oneLine(value)
  }

  #typedInto(id: Row['id']): Record<string, unknown> {
    const cells = this.#unsaved.get(String(id)) ?? []
    return Object.fromEntries([...cells].map(([field, { value }]) => [field, value]))
  }

  #keepStored(row: Row): void {
    if (!this.#stored.has(row)) this.#stored.set(row, { ...row })
  }

  /** Waits for the answers to what has been typed. */
  readonly settled = () => Promise.allSettled(this.#lastSave.values())

  /** The row without what the server has not taken, or not yet. */
  readonly storedRow = (row: Row): Row =>
    (this.#unsaved.get(String(row.id))?.size && this.#stored.get(row)) || row

  /** Rows have come anew: what was typed into them and not saved is still there. */
  keepIn(rows: Iterable<Row>): void {
    if (!this.#unsaved.size) return
    for (const row of rows) {
      if (!this.#unsaved.get(String(row.id))?.size) continue
      this.#keepStored(row)
      Object.assign(row, this.#typedInto(row.id))
    }
  }

  /** Puts a record's new state into the row that shows it; fields that it lacks are gone. */
  renew(row: Row, fresh: Row): void {
    const now = { ...fresh, ...this.#typedInto(row.id) }
    this.#stored.set(row, { ...fresh })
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
    // A list that was asked for before the save comes without it.
    const latest = saved ?? rows.withId(id).map(this.storedRow)[0]
    if (latest) this.#grid.lateChanges.note({ update: [latest] })
    if (saved) for (const shown of rows.withId(id)) this.renew(shown, saved)
    if (!unsaved.has(edited)) marks.set(id, edited, undefined)
    for (const field of changed) marks.set(id, field, 'ok')
  }

  /** Changes a cell as if the user had typed the value. */
  change(row: Row, field: string, value: unknown, by: 'undo' | 'copy'): void {
    const oldValue = row[field]
    this.#keepStored(row)
    row[field] = value
    this.#grid.redrawRow(row)
    const column = this.#grid.api.getColumn(field)
    if (column) this.#tell({ data: row, column, newValue: value, oldValue, by })
  }
}
