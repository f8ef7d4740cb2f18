import { html } from 'lit-html'
import { type Code, type CodeTable, codeIcon } from '../../data/codes.ts'
import { data, ownOrganisations } from '../../data/settings.ts'
import type { Content } from '../../dialog/question.ts'
import type { Row } from '../../server/request.ts'
import { fromDB } from '../../text/dates.ts'
import { sanitised } from '../../text/sanitised.ts'
import type { Column, ColumnOptions, FilterChoice } from './column.ts'

const textOf = (value: unknown) => (value === null || value === undefined ? '' : String(value))

export const text = <R extends Row>(
  field: string,
  heading: string,
  options: ColumnOptions<R> = {},
): Column<R> => ({ field, heading, text: (row) => textOf(row[field]), ...options })

export const number = <R extends Row>(field: string, heading: string, options: ColumnOptions<R> = {}) =>
  ({ ...text(field, heading, options), holds: 'number' }) satisfies Column<R>

/** A count or a measure, right-aligned; use `number` for ids and other names. */
export const quantity = <R extends Row>(field: string, heading: string, options: ColumnOptions<R> = {}) =>
  number(field, heading, { className: 'text-end', ...options })

/** A number with its digits in groups. */
export const money = <R extends Row>(field: string, heading: string, options: ColumnOptions<R> = {}) => {
  const digits = (row: R) => {
    const value = row[field]
    const isNumber = value !== '' && value !== null && Number.isFinite(Number(value))
    return isNumber ? Number(value).toLocaleString() : textOf(value)
  }
  return quantity(field, heading, { text: digits, ...options })
}

/** A date of the server; `form` shows a time too, such as `H:i d.m.Y`. */
export const date = <R extends Row>(
  field: string,
  heading: string,
  { form, ...options }: ColumnOptions<R> & { form?: string } = {},
): Column<R> => ({
  ...text(field, heading, { text: (row: R) => fromDB(textOf(row[field]), form), width: 95, ...options }),
  holds: 'date',
})

export const dateTime = <R extends Row>(field: string, heading: string, options: ColumnOptions<R> = {}) =>
  date(field, heading, { form: 'H:i d.m.Y', width: 130, ...options })

/** The id of another record, of which the row brings the name as `<field>_txt`. */
export const reference = <R extends Row>(field: string, heading: string, options: ColumnOptions<R> = {}) =>
  text(field, heading, { text: (row: R) => textOf(row[`${field}_txt`]), ...options })

const colored = ({ label, color }: Code) => (color ? html`<span class=${color}>${label}</span>` : label)

const looks = {
  icon: (code: Code) => (code.icon ? codeIcon(code) : code.label),
  label: colored,
  both: (code: Code) => html`${code.icon ? codeIcon(code) : ''} ${code.label}`,
}

export interface CodedOptions<R extends Row> extends ColumnOptions<R> {
  /** What the cell shows of a code: its icon, its label (the default) or both. */
  show?: keyof typeof looks
  /** What is shown for an unknown code; by default the code itself. */
  otherwise?: string
  /** The codes that the filter offers; by default all. */
  offers?: (string | number)[]
}

/** A code of the server as its icon or its label, with a filter over the codes. */
export function coded<R extends Row>(
  field: string,
  heading: string,
  table: CodeTable,
  { show = 'label', otherwise, offers, ...options }: CodedOptions<R> = {},
): Column<R> {
  const meaning = (row: R) => table.get(row[field])
  const unknown = (row: R) => otherwise ?? textOf(row[field])
  const look = (row: R) => {
    const code = meaning(row)
    return code ? looks[show](code) : unknown(row)
  }
  return text(field, heading, {
    text: (row: R) => meaning(row)?.label ?? unknown(row),
    cell: look,
    filter: codeChoices(table, offers),
    ...(show === 'icon' && { width: 50, tip: (row: R) => meaning(row)?.label }),
    ...options,
  })
}

/** The codes of a table as entries of a filter or of an editor. */
export const codeChoices = (table: CodeTable, codes: (string | number)[] = table.codes): FilterChoice[] =>
  codes.map((value) => {
    const code = table.get(value) ?? { label: String(value) }
    const label = code.filter ?? code.label
    return { value: String(value), text: label, look: looks.both({ ...code, label }) }
  })

const yes: Code = { label: 'Есть', icon: 'fas fa-check', color: 'text-success' }
const no: Code = { label: 'Нет', icon: 'fas fa-minus', color: 'text-danger' }

/** A flag, 1 or anything else, as one of two icons. */
export function flag<R extends Row>(
  field: string,
  heading: string,
  { on = yes, off = no, ...options }: CodedOptions<R> & { on?: Code; off?: Code } = {},
): Column<R> {
  const codes: CodeTable = { codes: ['0', '1'], get: (code) => (Number(code) === 1 ? on : off) }
  return coded(field, heading, codes, { show: 'icon', ...options })
}

/** One of the firm's own organisations, by its id. */
export function organisation<R extends Row>(
  field: string,
  heading: string,
  options: ColumnOptions<R> & { otherwise?: string } = {},
): Column<R> {
  const { otherwise = '-', ...rest } = options
  return text(field, heading, {
    text: (row: R) => data.sets.orgs?.[String(row[field])] ?? otherwise,
    filter: () => ownOrganisations().map(({ value, label }) => ({ value, text: label })),
    ...rest,
  })
}

/** Markup from the server, sanitised. */
export const markup = <R extends Row>(field: string, heading: string, options: ColumnOptions<R> = {}) =>
  text(field, heading, { cell: (row: R) => sanitised(row[field]), ...options })

/** A rating on a scale of colours; the row brings its text as `<field>_txt`. */
export const scale = <R extends Row>(
  field: string,
  heading: string,
  levels: CodeTable,
  options: ColumnOptions<R> = {},
): Column<R> =>
  reference(field, heading, {
    className: 'grid-rating',
    color: (row: R) => levels.get(row[field])?.background,
    filter: levels.codes.map((value) => {
      const { label, background } = levels.get(value)!
      return {
        value,
        text: label,
        look: html`<span class="grid-level" style="background: ${background}">${label}</span>`,
      }
    }),
    ...options,
  })

/** A picture; `address` returns its address from the field's value. */
export const picture = <R extends Row>(
  field: string,
  heading: string,
  address: (value: unknown) => string,
  options: ColumnOptions<R> = {},
): Column<R> =>
  text(field, heading, {
    cell: (row: R): Content =>
      html`<img class="grid-picture" src=${address(row[field])} alt="" loading="lazy" />`,
    text: () => '',
    filter: 'none',
    width: 75,
    ...options,
  })

/** The record's id; hidden until the user chooses the column. */
export const id = <R extends Row>(options: ColumnOptions<R> = {}): Column<R> =>
  number('id', 'ID', { hidden: true, width: 90, ...options })

/** Tick boxes that select rows. */
export const tickBox = (): Column => ({ field: '', heading: ' ', role: 'tick box', filter: 'none' })

/** The row's place in the list. */
export const position = (heading = '№'): Column => ({
  field: '',
  heading,
  role: 'position',
  hidden: true,
  width: 40,
  filter: 'none',
})
