import { isTicked, listOf, numberOf, type Sent, textOf } from '../../http/fields.ts'
import { isoDate } from './dates.ts'

export type Value = string | number | boolean | null | Value[] | Values
export type Values = { [name: string]: Value }

export const isRecord = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** One field of an entity: its kind, and how a sent value is read. */
export interface Field<T extends Value = Value> {
  kind: 'text' | 'number' | 'date' | 'flag' | 'reference' | 'references' | 'list' | 'record'
  empty: T
  read(sent: Sent): T
  /** Code → text; the reply then also has the text as `<field>_txt`. */
  codes?: Record<string, string>
  /** The path of the referenced entity. */
  of?: string
  /** Group rows of this field are requested by its text, not by its value. */
  groupsByText?: boolean
  /** Accepted from forms, but never sent to the client. */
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

/** A number that may be missing, which is not the same as 0. */
export const optionalNumber = (options: Codes = {}): Field<number | null> => ({
  ...number(options),
  empty: null,
  read: (sent) => (sent === '' ? null : numberOf(sent)),
})

/** A date, or a date with its time, as the server writes them: `2024-03-05 10:15:00`. */
export const date = (): Field<string> => ({ kind: 'date', empty: '', read: (sent) => isoDate(textOf(sent)) })

/** A tick box: 1 or 0. A whole form without this field unticks it. */
export const flag = (options: Codes = {}): Field<number> => ({
  kind: 'flag',
  empty: 0,
  read: (sent) => (isTicked(sent) ? 1 : 0),
  ...options,
})

/** The id of a record of another entity; replies also have its caption as `<field>_txt`. */
export const reference = (of: string): Field<number> => ({ kind: 'reference', empty: 0, read: numberOf, of })

/** Ids of several records. A whole form without this field empties the list. */
export const references = (of: string): Field<number[]> => ({
  kind: 'references',
  empty: [],
  read: (sent) =>
    listOf(sent)
      .flatMap((entry) => entry.split(','))
      .map(Number),
  of,
})

/** A list of texts. A whole form without this field empties it. */
export const list = (options: Codes = {}): Field<string[]> => ({
  kind: 'list',
  empty: [],
  read: listOf,
  ...options,
})

/** Nested data, stored as it was sent. */
export const record = (): Field<Value> => ({ kind: 'record', empty: {}, read: (sent) => sent })
