import * as column from '#lib/grid/columns.ts'
import { lg } from '#lib/text/dates.ts'
import { liftStatuses, Status } from '../codes.ts'
import { feedOf, type LiftKey, liftField, liftHelper } from './fields.ts'
import type { Lift } from './lift.ts'

/** Where a screen's column differs from the field's description. */
interface Shown extends column.ColumnOptions<Lift> {
  heading?: string
}

interface Edited extends Shown {
  bounds?: [min: number, max: number]
  select?: Omit<column.ServerEditor<Lift>, 'path'>
}

const plainColumns = {
  text: column.text,
  number: column.number,
  date: column.date,
  reference: column.reference,
}

/** A field of the lift as a column that is only read. */
export function shown(key: LiftKey, { heading, ...own }: Shown = {}): column.Column<Lift> {
  const field = liftField(key)
  const options = { width: field.width, ...own }
  const title = heading ?? field.label
  switch (field.kind) {
    case 'month':
      return column.text(key, title, { text: (lift) => String(lg.ShortMonth(lift[key] ?? '')), ...options })
    case 'code':
      return column.coded(key, title, field.codes, { show: field.show, ...options })
    default:
      return plainColumns[field.kind](key, title, options)
  }
}

/** The same with the editor of the field's kind. */
export const edited = (key: LiftKey, { bounds, select, ...options }: Edited = {}): column.Column<Lift> =>
  shown(key, { edit: editorOf(key, { bounds, select }), ...options })

function editorOf(key: LiftKey, { bounds, select }: Edited): column.Editor<Lift> {
  const field = liftField(key)
  switch (field.kind) {
    case 'text':
      return column.plain
    case 'month':
      return column.typed('month')
    case 'date':
      return column.typed('date', { startsFrom: 'mtn' })
    case 'number':
      return column.typed('number', { min: bounds?.[0], max: bounds?.[1], step: field.step })
    case 'code':
      return column.oneOf(field.codes, field.offers)
    case 'reference':
      return column.serverSelect(liftHelper, { params: (lift) => feedOf(key, lift), ...select })
  }
}

/** Frequency converter, earthing, drive and doors. */
export const equipment = (): column.Column<Lift>[] =>
  (['freq', 'grounding', 'maindrive', 'door'] as const).map((key) => edited(key, { whenOpen: true }))

const protocolPage = ({ id }: Lift) => `#/laboratory/protocols/${id}`

/** The icon always leads to the protocol; the rest of the cell only when there is one. */
export const protocolStatus = (heading: string, width: number): column.Column<Lift> =>
  column.coded<Lift>('pstat', heading, liftStatuses, {
    show: 'icon',
    width,
    href: protocolPage,
    opens: (lift) => (Number(lift.pstat ?? 0) >= Status.new ? protocolPage(lift) : undefined),
  })
