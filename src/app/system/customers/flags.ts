import { codeTable } from '#lib/data/codes.ts'
import * as column from '#lib/grid/columns.ts'
import type { Row } from '#lib/server/request.ts'

export const yesOrNo = codeTable({
  0: { label: 'Нет', icon: 'fas fa-minus', color: 'text-danger' },
  1: { label: 'Да', icon: 'fas fa-check', color: 'text-success' },
})

export const flagColumn = <R extends Row>(
  field: string,
  heading: string,
  options: column.ColumnOptions<R> = {},
) => column.coded(field, heading, yesOrNo, { show: 'icon', width: 90, ...options })

/** On the cards only 0 shows unticked: a flag that was never set counts as set. */
export const ticked = (record: Row, flags: [field: string, label: string][]) =>
  Object.fromEntries(
    flags.map(([field]) => [field, String(record[field]) === '0' || record[field] === false ? 0 : 1]),
  )
