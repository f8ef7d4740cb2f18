import { html, nothing, type TemplateResult } from 'lit-html'
import type { CodeTable } from '../../data/codes.ts'
import type { Choice } from '../../data/settings.ts'
import type { Fields } from '../../server/fields.ts'
import { post } from '../../server/request.ts'
import type { Visit } from '../../visit.ts'
import {
  type ServerEntry,
  type ServerSelectOptions,
  serverSelect,
} from '../../widgets/select/server-select.ts'
import type { Form } from '../form.ts'
import { columnOf } from '../sending/rows.ts'
import {
  type FieldOptions,
  type FormContext,
  fieldId,
  labelled,
  type Part,
  startValue,
  withStart,
} from './part.ts'

export interface SelectOptions extends FieldOptions {
  multiple?: boolean
  clearable?: boolean
}

/** The values of a value list, by its name or number. `none` is the value of a first entry "not given". */
export interface ValueList {
  list: string | number
  none?: string
}

type Choices = Choice[] | (() => Choice[]) | CodeTable | ValueList

const choicesOf = (choices: Exclude<Choices, ValueList>): Choice[] => {
  if (typeof choices === 'function') return choices()
  if (Array.isArray(choices)) return choices
  return choices.codes.map((value) => ({ value, label: choices.get(value)!.label }))
}

const drawSelect = (
  name: string,
  options: SelectOptions,
  context: FormContext,
  list: ValueList | undefined,
  inner: TemplateResult | typeof nothing,
) =>
  html`<select
    class="form-select"
    id=${options.id ?? fieldId(context, name)}
    name=${name}
    title=${options.tip ?? nothing}
    data-placeholder=${options.placeholder ?? nothing}
    data-allowclear=${options.clearable || nothing}
    data-list-name=${typeof list?.list === 'string' ? list.list : nothing}
    data-list-num=${typeof list?.list === 'number' ? list.list : nothing}
    data-null=${list?.none ?? nothing}
    data-chosen=${list && inner !== nothing ? '' : nothing}
    ?multiple=${options.multiple}
  >${inner}</select>`

/** The first entry of a select without such an entry. */
const onlyValue = (value = '') => html`<option value=${value} selected></option>`

/** A select of fixed choices. At first nothing is chosen. */
export const select = (name: string, label: string, choices: Choices, options: SelectOptions = {}): Part =>
  labelled(name, label, options, (context) => {
    const start = startValue(options, context)
    if ('list' in choices) {
      const startsWithList = options.multiple || (!start && choices.none !== undefined)
      return drawSelect(name, options, context, choices, startsWithList ? nothing : onlyValue(start))
    }
    const offered = choicesOf(choices)
    const hasStart = options.multiple || offered.some(({ value }) => value === start)
    const entries = offered.map(
      ({ value, label }) => html`<option value=${value} ?selected=${value === start}>${label}</option>`,
    )
    return drawSelect(name, options, context, undefined, html`${hasStart ? nothing : onlyValue()}${entries}`)
  })

const genders = [
  { value: '0', label: 'Не указан' },
  { value: '1', label: 'Мужской' },
  { value: '2', label: 'Женский' },
]

export const gender = (name: string, options: SelectOptions): Part =>
  select(name, 'Пол', genders, { value: 0, ...options })

export interface LookupOptions
  extends SelectOptions,
    Omit<ServerSelectOptions, 'd' | 'refusal' | 'picked' | 'placeholder' | 'clearable'> {
  /** The path of the entries; by default the form's `helper`. */
  path?: string
  /** The list's name on the server; by default the field's name. */
  input?: string
  /** Other fields whose values limit the list: their names, or sent name → field. */
  by?: string[] | Record<string, string>
  /** Fields that must be filled first: field → the text that the list shows until then. */
  needs?: Record<string, string>
  /** Further values to send with each request. */
  d?: Fields | ((form: Form) => Fields)
  /** A path that returns all entries at once, for stored choices that come without their names. */
  entries?: string
  picked?: (entry: ServerEntry, form: Form) => void
}

function asked(form: Form, name: string, { input = columnOf(name), by = [], d = {} }: LookupOptions): Fields {
  const parents = Array.isArray(by) ? by.map((field) => [field, field]) : Object.entries(by)
  const narrowed = Object.fromEntries(parents.map(([sent, field]) => [sent, form.text(field!)]))
  return { input, ...narrowed, ...(typeof d === 'function' ? d(form) : d) }
}

async function optionsFrom(path: string, visit: Visit): Promise<HTMLOptionElement[]> {
  const reply = await post(path, {}, { visit })
  return (reply?.rows ?? []).map(({ id, name }) => new Option(String(name ?? id), String(id)))
}

/** A select whose entries the server finds as the user types. */
export function lookup(name: string, label: string, options: LookupOptions = {}): Part {
  const part = labelled(name, label, options, (context) =>
    drawSelect(name, options, context, undefined, nothing),
  )
  return withStart(part, async (form, context) => {
    const select = form.field<HTMLSelectElement>(name)!
    const { path = context.helper ?? '', d: _d, entries, needs = {}, ...rest } = options
    if (entries) select.append(...(await optionsFrom(entries, form.visit)))
    serverSelect(select, path, {
      ...rest,
      picked: (entry) => options.picked?.(entry, form),
      d: () => asked(form, name, options),
      refusal: () => Object.entries(needs).find(([parent]) => !form.text(parent))?.[1],
    })
  })
}

type Staff = Omit<LookupOptions, 'path' | 'input'>

export const staff = (name: string, label: string, options: Staff = {}): Part =>
  lookup(name, label, { path: 'system/users/helper', input: 'userslist', ...options })

export const departments = (name: string, label: string, options: Staff = {}): Part =>
  lookup(name, label, { path: 'system/users/helper', input: 'deplist', ...options })
