/*
 * Makes the grid columns that request lists have in common, so that each desk's list can pick the
 * ones it needs. Every function returns one column or a group of them, and its parameters set only
 * what differs between lists: a hidden state, a heading or further options.
 */
import { type Code, type CodeTable, codeIcon, codeTable } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import type { Row } from '#lib/server/request.ts'
import type { DeskRequest } from './record.ts'

/** A flag whose cell stays empty while all is well, so that the eye finds the rows where it isn't. */
export function warningFlag<R extends Row>(
  field: string,
  heading: string,
  off: Code,
  on: Code,
  hidden = false,
) {
  // Compares as text, so the number 0 and the string "0" both count as off. A null or absent value
  // doesn't, and leaves the cell empty.
  const isOff = (row: R) => String(row[field]) === '0'
  // The code table holds both states although the cell draws only the off one, so the column still
  // has a label for each value.
  return column.coded<R>(field, heading, codeTable({ 0: off, 1: on }), {
    width: 40,
    hidden,
    className: 'desk-sign',
    cell: (row) => (isOff(row) ? codeIcon(off) : ''),
  })
}

export const conveyed = (hidden: boolean) =>
  warningFlag<DeskRequest>(
    'conveyed',
    'Передано',
    { label: 'Не передано', icon: 'fas fa-bullhorn', color: 'text-danger' },
    { label: 'Передано', icon: 'fas fa-check', color: 'text-success' },
    hidden,
  )

export const place = <R extends Row>(hidesDistrict: boolean): column.Column<R>[] => [
  column.text('citydist', 'Район', { width: 100, hidden: hidesDistrict }),
  column.text('address_txt', 'Адрес', { width: 200 }),
  column.text('front_txt', 'Подъезд', { width: 40, className: 'desk-sign' }),
]

/**
 * The options are spread last, so a list may override the width or the text for a type missing
 * from the table.
 */
export const type = (types: CodeTable, options: column.ColumnOptions<DeskRequest>) =>
  column.coded('typecomplaint', 'Тип заявки', types, { width: 115, otherwise: '', ...options })

export const times = (hidesEnd: boolean): column.Column<DeskRequest>[] => [
  column.dateTime('begindat', 'Добавлено'),
  column.dateTime('enddat', 'Закрыто', { hidden: hidesEnd }),
]

export const complaint = <R extends Row>(heading = 'Содержание заявки') =>
  column.text<R>('complaint', heading, {
    width: 200,
    grows: true,
    // The tip holds the whole text, which a cell of this width may cut short. Null and undefined
    // become an empty text rather than the words "null" or "undefined".
    tip: ({ complaint }) => String(complaint ?? ''),
  })

export const comment = <R extends Row>() => column.text<R>('comment', 'Комментарий', { width: 200 })

export const number = <R extends Row>(options: column.ColumnOptions<R> = {}) =>
  column.text<R>('num', '№', { width: 60, ...options })
