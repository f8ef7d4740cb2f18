import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { fromDB } from '#lib/text/dates.ts'

interface DatedEntries {
  id: string
  /** Base of the paths. */
  path: string
  /** Those after the date. */
  columns: column.Columns
  /** Opens an entry of a counterparty; 0 is a new one. */
  open(cid: number, id: number): unknown
}

/** A history on the counterparty's card, newest first: its bank details, its changes. */
export const datedEntries = ({ id, path, columns, open }: DatedEntries): List =>
  gridScreen({
    id,
    path: `${path}/list`,
    data: ({ params }) => ({ cid: params.id }),
    sort: { dchange: 'desc' },
    columns: [
      column.id({ width: 35 }),
      column.date('dchange', 'Дата', { width: 150, text: ({ dchange }) => fromDB(givenDate(dchange)) }),
      ...columns,
    ],
    add: { hint: 'Добавить изменения', access: `${path}/add`, open: ({ params }) => open(params.id!, 0) },
    open: (entry, { params }) => open(params.id!, Number(entry.id)),
    menu: (entry, { params }) => [
      entry && {
        name: 'Открыть изменения',
        icon: 'fas fa-circle-info',
        action: () => open(params.id!, Number(entry.id)),
      },
      {
        name: 'Откорректировать',
        icon: 'fas fa-pencil',
        access: `${path}/add`,
        action: () => open(params.id!, 0),
      },
      'separator',
    ],
  })

/** The server has two ways of writing "no date". */
export const givenDate = (date: unknown) =>
  /^(0000-00-00|1900-01-01)/.test(String(date)) ? '' : String(date ?? '')
