/*
 * Lists verifications and absences that are to be sent to the registry. The rows come from the
 * server, while sending goes through the sync program by way of `process`, with the ids of the
 * selected rows. The row menu leads to the card of the instrument or staff member, here and in the
 * registry.
 */
import { codeTable } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type ListEntry } from '#lib/grid/screen.ts'
import { registryPage } from '../../links.ts'
import { registryButtons, sendButton } from '../shared/connection.ts'
import { process } from './batches.ts'
import { registry } from './state.ts'

/** A verification or an absence that the registry has not been told of. */
type Entry = {
  id: number | string
  tp: string
  /** The instrument or the staff member: our id, and the registry's when it is bound. */
  pid: number | string
  fid?: number | string
}

const kinds = codeTable({ verification: { label: 'Поверка' }, vocation: { label: 'Отсутствие' } })

const subjects = new Map([
  ['vocation', { what: 'сотрудника', card: '#/system/users/id/', inRegistry: 'employees/card/' }],
  ['verification', { what: 'СИ', card: '#/laboratory/measuring/', inRegistry: 'equipments/details/' }],
])

function menu(row?: Entry): ListEntry<Entry>[] {
  const subject = row && subjects.get(row.tp)
  // No row, or a `tp` that isn't in `subjects`, adds nothing to the menu.
  if (!subject) return []
  const { what, card, inRegistry } = subject
  // A missing `fid` gives NaN and an unbound one may be 0; neither is above 0, so the registry
  // entry is left out. A verification with `pid` 7 and no `fid` gets only the link
  // `#/laboratory/measuring/7`.
  const page = Number(row.fid) > 0 && registryPage('accreditationRegistry', inRegistry, row.fid)
  return [
    { name: `Открыть ${what}`, href: `${card}${Number(row.pid)}` },
    page ? { name: `Открыть ${what} во ФГИС`, action: () => window.open(page, '_blank', 'noopener') } : false,
    'separator',
  ]
}

export const otherData = gridScreen<Entry>({
  id: 'FGISOtherList',
  path: 'laboratory/fgis/list/other',
  select: 'add',
  columns: [
    column.tickBox(),
    { ...column.position(), hidden: false },
    column.id(),
    column.coded('tp', 'Тип', kinds, { width: 120 }),
    column.text('title', 'ФИО / Наименование', { width: 190, grows: true }),
    column.markup('description', 'Описание', { width: 450, grows: true }),
  ],
  menu,
  ...registryButtons<Entry>(registry, () => [
    sendButton(process('sendOtherData', 'id', 'Отправляем информацию во ФГИС? (_COUNT_ шт.)')),
  ]),
})
