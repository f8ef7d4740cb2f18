import { type Column, type ColumnOptions, reference, text } from '#lib/grid/columns.ts'
import type { Row } from '#lib/server/request.ts'

/** Where a lift is installed. */
export const installationAddress = <R extends Row>(address: ColumnOptions<R> = {}): Column<R>[] => [
  text('city', 'Город', { whenOpen: true }),
  text('citydist', 'Район', { whenOpen: true }),
  reference('address', 'Улица/Дом', { width: 250, ...address }),
]
