import { type Column, type ColumnOptions, date, text } from '#lib/grid/columns.ts'
import type { Row } from '#lib/server/request.ts'

/** A firm's name and numbers; hidden where the page belongs to one firm. */
export const counterpartyColumns = <R extends Row>(options: ColumnOptions<R> = {}): Column<R>[] => [
  text('cname', 'Название Компании', options),
  text('ogrn', 'ОГРН', { whenOpen: true, ...options }),
  text('inn', 'ИНН', { whenOpen: true, ...options }),
]

export const contractColumns = (): Column[] => [
  text('cnum', '№'),
  date('dsing', 'от'),
  date('dstart', 'С', { whenOpen: true }),
  date('dend', 'По', { whenOpen: true }),
]
