import { tellLost } from '../../../dialog/lost.ts'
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
import type { Grid } from '../grid.ts'
import { editorOf, headingOf, recordName, textIn } from './cells.ts'

type Value = string | number | boolean | null

const sentFields = (value: unknown): Value => (value === undefined ? null : (value as Value))

/** Sends edited cells and shows the results. */
export class Saves {
  readonly #grid: Grid
  /** The last save of each row. The next one waits for it, because each reply holds the whole row. */
  readonly #last = new Map<string, Promise<unknown>>()

  constructor(grid: Grid) {
    this.#grid = grid
  }

  async send(id: Row['id'], field: string, value: unknown, more = {}): Promise<void> {
    const { marks, visit, tab, stored } = this.#grid
    if (!tab.tab.api.editURL) return
    const key = String(id)
    const before = this.#last.get(key)
    const typed = stored.note(id, field, value)
    marks.set(id, field, 'send')
    const { uid } = header
    const named = this.#named(id, field)
    const saving = Promise.resolve(before)
      .catch(() => {})
      .then(() => send(tab.tab.api.editURL, { field, id, val: sentFields(value), ...more }, { by: uid }))
      .then(accepted)
    this.#last.set(key, saving)
    try {
      const reply = await saving
      stored.settle(id, field, typed)
      if (!visit.alive) return
      this.#show(reply, id, field)
    } catch (failure) {
      // A newer value of the cell gets an answer of its own.
      const isNewest = stored.isNewest(id, field, typed)
      // The server has refused to go back to the value that it still has.
      const isRefused = failure instanceof RequestFailure && isRefusal(failure.reply)
      const isStored = isRefused && stored.has(id, field, value)
      if (isStored) stored.settle(id, field, typed)
      if (visit.alive && isNewest) marks.set(id, field, isStored ? undefined : 'err')
      // The list was left, so nobody would see the mark.
      if (!visit.alive && isNewest && !isStored) tellLost(named.name, named.typed, failureText(failure, ''))
      if (visit.alive || isSessionEnd(failure)) throw failure
    } finally {
      if (this.#last.get(key) === saving) this.#last.delete(key)
    }
  }

  /** Waits for the saves under way. */
  readonly settled = () => Promise.allSettled(this.#last.values())

  /** A cell's name and value for a message. A value that was chosen from a list of the server has no text yet. */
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

  /** Puts the saved row into the grid, and highlights the cells that have changed. */
  #show({ rows: [saved] = [] }: Reply, id: Row['id'], edited: string): void {
    const { marks, rows, stored, lateChanges } = this.#grid
    const isNews = (row: Row, field: string) =>
      !stored.isUnsaved(id, field) &&
      field in row &&
      (field === edited || String(row[field]) !== String(saved?.[field]))
    const row = saved && rows.withId(id)[0]
    const changed = row ? Object.keys(saved).filter((field) => isNews(row, field)) : []
    // A list request that was sent before the save returns the old row.
    const latest = saved ?? rows.withId(id).map(stored.of)[0]
    if (latest) lateChanges.note({ update: [latest] })
    if (saved) for (const shown of rows.withId(id)) stored.renew(shown, saved)
    if (!stored.isUnsaved(id, edited)) marks.set(id, edited, undefined)
    for (const field of changed) marks.set(id, field, 'ok')
  }
}
