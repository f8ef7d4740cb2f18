import { html } from 'lit-html'
import { type Embedding, gridScreen, type List } from '#lib/grid/screen.ts'
import { embed } from '#lib/page/embed.ts'
import { protocols } from '../record.ts'
import { journalColumns } from './columns.ts'
import { firstFilter } from './filters.ts'
import { buttons, rowMenu } from './menus.ts'
import type { JournalRow } from './row.ts'
import { selectAndSign, toSignButton } from './to-sign.ts'

export const journal: List<JournalRow> = gridScreen<JournalRow>({
  id: 'ProtocolsList',
  path: `${protocols}/list`,
  edit: `${protocols}/edit`,
  select: 'add',
  sort: { tdate: 'asc' },
  filter: firstFilter,
  columns: journalColumns,
  buttons,
  tools: { last: (visit) => html`${embed(toSignButton(journal, visit), visit)}` },
  loaded: selectAndSign,
  menu: (row, _visit, list) => rowMenu(row, list),
})

/** All protocols at an address, without the journal's first filter. */
export const journalAt = (address: number) =>
  journal.within({ data: { address }, hide: ['address'], filter: undefined })

/** The journal for picking one protocol by a click: it has neither its own buttons nor its first filter. */
export const journalToPick = (
  embedding: Embedding<JournalRow> & Required<Pick<Embedding<JournalRow>, 'open'>>,
) => journal.within({ buttons: [], tools: {}, select: 'one', filter: undefined, ...embedding })
