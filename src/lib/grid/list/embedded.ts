import type { Fields } from '../../server/fields.ts'
import type { Row } from '../../server/request.ts'
import type { Visit } from '../../visit.ts'
import { type Column, type Columns, isGroup } from '../columns/column.ts'
import type { GridScreen } from './definition.ts'

/** What is different where a list stands inside another page. Whatever is named replaces the list's own; `add: undefined` drops it. */
export interface Embedding<R extends Row = Row> extends Partial<Omit<GridScreen<R>, 'data'>> {
  /** Joins the list's own fixed filter. */
  data?: Fields | ((visit: Visit) => Fields)
  /** The fields of the columns that start hidden. */
  hide?: string[]
  /** The headings of the column groups that start opened. */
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
    // A filter kept in the whole list would hide rows here, and columns hidden here would be missed there.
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
