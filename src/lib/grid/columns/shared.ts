import type { Row } from '../../server/request.ts'
import type { Column, ColumnOptions } from './column.ts'
import { date, reference, text } from './kinds.ts'

// Columns that several modules show alike; a screen puts them into its own groups.

/** Where a lift is installed. */
export const installationAddress = <R extends Row>(address: ColumnOptions<R> = {}): Column<R>[] => [
  text('city', 'Город', { whenOpen: true }),
  text('citydist', 'Район', { whenOpen: true }),
  reference('address', 'Улица/Дом', { width: 250, ...address }),
]

/** A house that is served. */
export const servedAddress = <R extends Row>(options: ColumnOptions<R> = {}): Column<R>[] => [
  text('city', 'Город', { whenOpen: true, ...options }),
  text('citydist', 'Район', { whenOpen: true, ...options }),
  reference('address', 'Полный адрес', { whenOpen: true, ...options }),
  text('short_address', 'Адрес', options),
  text('street', 'Улица', { whenOpen: true, ...options }),
  text('house', 'Дом', { whenOpen: true, ...options }),
]

/** A firm's name and numbers; hidden where the page belongs to one firm. */
export const counterparty = <R extends Row>(options: ColumnOptions<R> = {}): Column<R>[] => [
  text('cname', 'Название Компании', options),
  text('ogrn', 'ОГРН', { whenOpen: true, ...options }),
  text('inn', 'ИНН', { whenOpen: true, ...options }),
]

export const contract = (): Column[] => [
  text('cnum', '№'),
  date('dsing', 'от'),
  date('dstart', 'С', { whenOpen: true }),
  date('dend', 'По', { whenOpen: true }),
]
