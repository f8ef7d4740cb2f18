/*
 * Prepares stored records for people to read. `shownRow` copies a record, blanks its secrets, adds
 * texts beside references and codes and reduces attachments to a flag; `shownRecord` does the same
 * but puts the full list of files back. The texts come from `textOfValue`, which asks the firm for
 * captions of referenced records.
 */
import type { Row } from './definitions.ts'
import { type Field, russianDate, type Value } from './fieldKinds.ts'
import type { Firm } from './firm.ts'
import type { Table } from './table.ts'

/** A record as lists get it: every reference and code has its text beside it, secrets are blank. */
export function shownRow(record: Row, table: Table, firm: Firm): Row {
  // The steps below blank and delete members, so they must work on a copy and not on the table's
  // own record.
  const shown: Row = { ...record }
  for (const [name, field] of Object.entries(table.entity.fields)) {
    if (field.secret) shown[name] = field.empty
    else if (field.of || field.codes) shown[`${name}_txt`] = textOfValue(record[name], field, firm)
  }
  if (table.entity.attachments) {
    shown.files = attachedFiles(record).length ? 1 : 0
    delete shown.ufiles
  }
  // Joins read the stored record, not the copy, and are laid on last, so a join wins over a field
  // of the same name.
  return Object.assign(shown, table.entity.joins?.(record, firm))
}

export const shownRecord = (record: Row, table: Table, firm: Firm): Row =>
  table.entity.attachments
    ? { ...shownRow(record, table, firm), ufiles: attachedFiles(record) }
    : shownRow(record, table, firm)

export type AttachedFile = { file: string; name: string; uid: number; date: string; mini: boolean }

export const attachedFiles = (record: Row): AttachedFile[] =>
  Array.isArray(record.ufiles) ? (record.ufiles as AttachedFile[]) : []

/** What people read in a field. */
export function textOfValue(value: Value | undefined, field: Field | undefined, firm: Firm): string {
  // Entries are translated one by one: codes `['a', 'b']` read as their two texts with a comma
  // between.
  if (Array.isArray(value)) return value.map((entry) => textOfValue(entry, field, firm)).join(', ')
  if (value === null || value === undefined) return ''
  if (field?.of) return firm.captionOf(field.of, Number(value))
  // A code that the field does not list reads as blank.
  if (field?.codes) return field.codes[String(value)] ?? ''
  if (field?.kind === 'date') return russianDate(String(value))
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}
