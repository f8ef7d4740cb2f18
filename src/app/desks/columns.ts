import { type Column, type ColumnOptions, reference, text } from '#lib/grid/columns.ts'
import type { Row } from '#lib/server/request.ts'

/** A house that is served. */
export const servedAddress = <R extends Row>(options: ColumnOptions<R> = {}): Column<R>[] => [
  text('city', 'Город', { whenOpen: true, ...options }),
  text('citydist', 'Район', { whenOpen: true, ...options }),
  reference('address', 'Полный адрес', { whenOpen: true, ...options }),
  text('short_address', 'Адрес', options),
  text('street', 'Улица', { whenOpen: true, ...options }),
  text('house', 'Дом', { whenOpen: true, ...options }),
]
