import { isTicked, listOf, numberOf, type Sent, textOf } from '../../http/fields.ts'
import { isoDate } from './dates.ts'

export type Value = string | number | boolean | null | Value[] | Values
export type Values = { [name: string]: Value }

export const isRecord = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** One field of an entity: what it holds, and how a sent text becomes that. */
export interface Field<T extends Value = Value> {
  kind: 'text' | 'number' | 'date' | 'flag' | 'reference' | 'references' | 'list' | 'record'
  empty: T
  read(sent: Sent): T
  /** What the codes mean; the record then also carries the meaning as `<field>_txt`. */
  codes?: Record<string, string>
  /** The path of the entity that a reference names. */
  of?: string
  /** A list names a group of this field by its text, not by its value. */
  groupsByText?: boolean
  /** Taken from a form, but never given back. */
  secret?: boolean
}

export type Fields = Record<string, Field>

export const blankRecord = (fields: Fields): Values =>
  Object.fromEntries(Object.entries(fields).map(([name, field]) => [name, field.empty]))

type Codes = Pick<Field, 'codes'>

export const text = (options: Codes = {}): Field<string> => ({
  kind: 'text',
  empty: '',
  read: textOf,
  ...options,
})

export const secret = (): Field<string> => ({ ...text(), secret: true })

export const number = (options: Codes = {}): Field<number> => ({
  kind: 'number',
  empty: 0,
  read: numberOf,
  ...options,
})

/** A date, or a date with its time, as the server writes them: `2024-03-05 10:15:00`. */
export const date = (): Field<string> => ({ kind: 'date', empty: '', read: (sent) => isoDate(textOf(sent)) })

/** A tick box of the record's form: 1 or 0. A whole form that lacks it says "not ticked". */
export const flag = (options: Codes = {}): Field<number> => ({
  kind: 'flag',
  empty: 0,
  read: (sent) => (isTicked(sent) ? 1 : 0),
  ...options,
})

/** The id of a record of another entity; its caption is sent along as `<field>_txt`. */
export const reference = (of: string): Field<number> => ({ kind: 'reference', empty: 0, read: numberOf, of })

/** Several of them. A whole form that lacks the field says "none". */
export const references = (of: string): Field<number[]> => ({
  kind: 'references',
  empty: [],
  read: (sent) =>
    listOf(sent)
      .flatMap((entry) => entry.split(','))
      .map(Number),
  of,
})

/** A list of texts. A whole form that lacks it says "none". */
export const list = (options: Codes = {}): Field<string[]> => ({
  kind: 'list',
  empty: [],
  read: listOf,
  ...options,
})

/** Nested data that is kept as it was sent. */
export const record = (): Field<Value> => ({ kind: 'record', empty: {}, read: (sent) => sent })
