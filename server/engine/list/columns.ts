import type { Row } from '../definition/definitions.ts'
import type { Field, Value } from '../definition/field-kinds.ts'
import { furtherColumns, textOfValue } from '../records/shown.ts'
import type { Table } from '../records/table.ts'

/** A column of a list: a field, the text of a field (`<field>_txt`), or one joined from other records. */
export interface Column {
  kind: Field['kind']
  value(record: Row): Value
  text(record: Row): string
}

export function columnOf(table: Table, name: string): Column {
  const { entity, firm } = table
  const { fields, joinedAs = {} } = entity
  const field = fields[name]
  if (field || name === 'id') {
    const text = (record: Row) => textOfValue(record[name], field, firm)
    return { kind: field?.kind ?? 'number', value: (record) => record[name] ?? null, text }
  }
  const base = name.replace(/_txt$/, '')
  if (base !== name && (fields[base] || joinedAs[base])) {
    const { text } = columnOf(table, base)
    return { kind: 'text', value: text, text }
  }
  const joined = (record: Row) =>
    entity.joinsOne?.(record, firm, name) ?? furtherColumns(record, table)[name] ?? null
  const text = (record: Row) => textOfValue(joined(record), joinedAs[name], firm)
  return { kind: joinedAs[name]?.kind ?? 'text', value: joined, text }
}

/** Texts sort in alphabetical order, references by the text that is shown. */
export function sortKey(column: Column, record: Row): string | number {
  const value = column.kind === 'reference' ? column.text(record) : column.value(record)
  return typeof value === 'number' ? value : inDictionary(value === null ? '' : String(value))
}

export const inDictionary = (text: string) => text.toLowerCase().replaceAll('ё', 'е')
