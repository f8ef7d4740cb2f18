/*
 * Prepares stored records for clients, working on a copy so that the table's record stays as it
 * is. For lists, shownRow adds further columns, empties secrets and puts texts beside references
 * and codes; shownRecord builds on it and adds the files.
 */
import { russianDate } from '../definition/dates.ts'
import type { Entity, Row } from '../definition/definitions.ts'
import type { Field, Value, Values } from '../definition/field-kinds.ts'
import type { Firm } from '../firm.ts'
import type { Table } from './table.ts'

/** A record as lists get it: references and codes have their texts beside them, secrets are empty. */
export function shownRow(record: Row, table: Table): Row {
  const { entity, firm } = table
  const shown: Row = { ...record }
  // Lists only learn whether there are files; shownRecord puts the entries back.
  delete shown.ufiles
  // Must precede the loop, which also handles the joined columns in joinedAs. A _txt value that a
  // join supplies is kept by ??=.
  Object.assign(shown, furtherColumns(record, table))
  for (const [name, field] of Object.entries({ ...entity.fields, ...entity.joinedAs })) {
    if (field.secret) shown[name] = field.empty
    else if (field.of || field.codes) shown[`${name}_txt`] ??= textOfValue(shown[name], field, firm)
  }
  return shown
}

/** What a list shows besides the record's own fields. */
export const furtherColumns = (record: Row, { entity, firm }: Table): Values => ({
  ...(entity.attachments && { [filesField(entity)]: attachedFiles(record).length ? 1 : 0 }),
  ...entity.joins?.(record, firm),
})

/**
 * A string in attachments names the column; otherwise it is 'files'.
 */
const filesField = ({ attachments }: Entity) => (typeof attachments === 'string' ? attachments : 'files')

export const shownRecord = (record: Row, table: Table): Row =>
  table.entity.attachments
    ? { ...shownRow(record, table), ufiles: attachedFiles(record) }
    : shownRow(record, table)

export type AttachedFile = { file: string; name: string; uid: number; date: string; mini: boolean }

export const attachedFiles = (record: Row): AttachedFile[] =>
  Array.isArray(record.ufiles) ? (record.ufiles as AttachedFile[]) : []

/** A field's value as text. */
export function textOfValue(value: Value | undefined, field: Field | undefined, firm: Firm): string {
  // Each entry gets its own text, so ['пн', 'ср'] becomes 'пн, ср'.
  if (Array.isArray(value)) return value.map((entry) => textOfValue(entry, field, firm)).join(', ')
  if (value === null || value === undefined) return ''
  if (field?.of) return firm.captionOf(field.of, Number(value))
  // A code without a text gives an empty string, not the code.
  if (field?.codes) return field.codes[String(value)] ?? ''
  if (field?.kind === 'date') return russianDate(String(value))
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}
