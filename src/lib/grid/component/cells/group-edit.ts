import { toast } from '../../../dialog/notice.ts'
import { tell } from '../../../dialog/question.ts'
import type { Row } from '../../../server/request.ts'
import { severalColumns } from '../../interface.ts'
import type { Grid } from '../grid.ts'

export const othersStay = 'Незагруженные строки остались прежними'

/** With group edit on, a typed value is applied to all rows that were selected in the column when the edit began. */
export class GroupEdit {
  readonly #grid: Grid
  /** Whether all selected rows were loaded then. */
  #isRangeLoaded = true

  constructor(grid: Grid) {
    this.#grid = grid
  }

  /** Notes the selected rows when an edit begins. */
  noteRange(column: string): void {
    const { tab, ranges } = this.#grid
    const { api: own } = tab.tab
    ranges.followFocus()
    if (!own.groupEdit) return
    own.sellRanges = { [column]: ranges.idsIn(column) }
    this.#isRangeLoaded = ranges.isLoaded
  }

  /** Whether the open edit is for several rows. */
  isWide(column: string): boolean {
    const { groupEdit, sellRanges } = this.#grid.tab.tab.api
    return groupEdit && (sellRanges[column]?.length ?? 0) > 1
  }

  /** Without a valid selection the old value comes back. */
  save(row: Row, field: string, value: unknown, before: unknown): void {
    const { tab, ranges, rows, steps, stored, saves } = this.#grid
    const noted = tab.tab.api.sellRanges[field]
    const ids = noted?.length ? noted : ranges.idsIn(field)
    if (ids === severalColumns || !ids.length) {
      row[field] = before
      this.#grid.redrawRow(row)
      if (ids === severalColumns) tell('error', 'Ошибка!', 'Выделены разные столбцы')
      return
    }
    const valueBefore = (id: string) => (id === String(row.id) ? before : rows.withId(id)[0]?.[field])
    steps.note(ids.map((id) => ({ id, field, before: valueBefore(id), after: value })))
    for (const id of ids) {
      for (const shown of rows.withId(id)) {
        stored.keep(shown)
        shown[field] = value
      }
      saves.send(id, field, value, { NoErr: true })
    }
    if (!this.#isRangeLoaded) toast('warning', othersStay, 'Изменено не всё')
  }
}
