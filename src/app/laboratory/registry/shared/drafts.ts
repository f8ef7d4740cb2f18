import * as column from '#lib/grid/columns.ts'
import { gridScreen } from '#lib/grid/screen.ts'
import { registryLink } from './links.ts'
import { onlyTicking } from './protocols.ts'

/** A protocol that lies in the registry unpublished, under its id there. */
export type Draft = {
  id: number | string
  prnum: string
  pdate: string
  addr: string
  cname: string
}

/** Each client adds where the rows come from, and its buttons. */
export const draftsList = gridScreen<Draft>({
  id: 'FGISdraftList',
  ...onlyTicking,
  columns: [
    column.position(),
    column.tickBox(),
    column.id(),
    column.text('prnum', 'Протокол №', { width: 105 }),
    column.date('pdate', 'От'),
    column.text('addr', 'Адрес', { width: 250, grows: true }),
    column.text('cname', 'Заказчик', { width: 200 }),
    registryLink('view', 'id'),
    registryLink('edit', 'id'),
  ],
  menu: () => ['selectAll', 'separator'],
})
