import type { Fields } from '../../server/fields.ts'
import type { Row } from '../../server/request.ts'
import type { Visit } from '../../visit.ts'
import { type Column, type Columns, isGroup } from '../columns/column.ts'
import type { GridScreen } from './definition.ts'

/** Options of a list within another page. They replace the list's own; `add: undefined` removes the button. */
export interface Embedding<R extends Row = Row> extends Partial<Omit<GridScreen<R>, 'data'>> {
  /** Fields to send besides the list's own. */
  data?: Fields | ((visit: Visit) => Fields)
  /** The fields of columns that are hidden at first. */
  hide?: string[]
  /** The headings of column groups that are open at first. */
  unfold?: string[]
}

export function embedded<R extends Row>(screen: GridScreen<R>, embedding: Embedding<R>): GridScreen<R> {
  const { data, hide = [], unfold = [], columns = screen.columns, ...own } = embedding
  const isKept = ({ role }: Column<R>) => role !== 'tick box' || own.select !== 'one'
  const shown = (column: Column<R>) => (hide.includes(column.field) ? { ...column, hidden: true } : column)
  const changed = (entries: Columns<R>) =>
    entries.flatMap((entry): Columns<R> => {
      if (!isGroup(entry)) return isKept(entry) ? [shown(entry)] : []
      return [
        { ...entry, columns: entry.columns.map(shown), open: entry.open || unfold.includes(entry.heading) },
      ]
    })

  return {
    ...screen,
    // The embedded list remembers its own filters and columns: those of the whole list would hide rows here.
    stateName: `${own.id ?? screen.id}_within${hide.map((field) => `_${field}`).join('')}`,
    ...((own.open || own.link) && {
      link: undefined,
      open: undefined,
      byDoubleClick: false,
      opensFrom: undefined,
    }),
    ...own,
    data: (visit) => ({ ...screen.data?.(visit), ...(typeof data === 'function' ? data(visit) : data) }),
    columns: (visit) => changed(typeof columns === 'function' ? columns(visit) : columns),
  }
}
