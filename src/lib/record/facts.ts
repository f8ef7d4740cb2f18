/** The kinds of facts that a record page shows; modules read them as `fact.text('inn', 'ИНН')`. */
import { html } from 'lit-html'
import type { CodeTable } from '../data/codes.ts'
import { formatPhone, phoneAddress } from '../text/contacts.ts'
import { fromDB } from '../text/dates.ts'
import { type Fact, type FactOptions, type FactValue, statusBadge } from './fact-list.ts'

type Field<R> = keyof R & string

/** A value computed from the whole record. */
export const custom = <R>(
  name: string,
  label: string,
  value: (record: R) => FactValue,
  options: FactOptions<R> = {},
): Fact<R> => ({ name, label, value, ...options })

/** A kind that shows one field; `show` is only called if the field has a value. */
const kind =
  <Options = unknown>(show: (text: string, options: Partial<Options>) => FactValue) =>
  <R>(field: Field<R>, label: string, options?: FactOptions<R> & Partial<Options>): Fact<R> =>
    custom(
      field,
      label,
      (record) => {
        const value = String(record[field] ?? '')
        return value && record[field] !== false && show(value, options ?? {})
      },
      options,
    )

const grouped = (text: string) =>
  Number.isNaN(Number(text)) ? text : Number(text).toLocaleString('ru', { maximumFractionDigits: 20 })

const dateAs = (format: string) => kind((text) => !text.startsWith('0000') && fromDB(text, format))

export const text = kind((value) => html`<span class="fact-text">${value}</span>`)

export const number = kind<{ unit: string }>((value, { unit = '' }) =>
  `${grouped(value)}\u00a0${unit}`.trim(),
)

export const date = dateAs('d.m.Y')

export const phone = kind((value) =>
  /^\+?[\d ()-]{5,}$/.test(value) ? html`<a href=${phoneAddress(value)}>${formatPhone(value)}</a>` : value,
)

export const email = kind((value) => html`<a href="mailto:${value}">${value}</a>`)

/** A coded value; an unknown code shows as it is. */
export const code = <R>(
  field: Field<R>,
  label: string,
  table: CodeTable,
  options?: FactOptions<R>,
): Fact<R> =>
  kind((value) => {
    const meaning = table.get(value)
    return meaning?.icon || meaning?.color ? statusBadge(meaning) : (meaning?.label ?? value)
  })(field, label, options)

export interface ReferenceOptions<R> extends FactOptions<R> {
  /** The field with the other record's name; by default `<field>_txt`. */
  text?: Field<R>
  /** The address of the other record without its id, such as `#/system/customers/info/`. */
  link?: string
}

/** A link to another record, with its name. */
export function reference<R extends object>(
  field: Field<R>,
  label: string,
  { text, link, ...options }: ReferenceOptions<R> = {},
): Fact<R> {
  const value = (record: R) => {
    const name = String(Reflect.get(record, text ?? `${field}_txt`) ?? '')
    return name && link && record[field] ? html`<a href="${link}${record[field]}">${name}</a>` : name
  }
  return custom(field, label, value, options)
}
