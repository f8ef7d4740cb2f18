import { html, nothing } from 'lit-html'
import type { Fields } from '../../server/fields.ts'
import {
  type Suggestion,
  type SuggestionOptions,
  suggestFromService,
} from '../../widgets/suggest/suggestions.ts'
import { suggestTips, type Tip } from '../../widgets/suggest/tips.ts'
import type { Form } from '../form.ts'
import { carriedBy } from '../sending/body.ts'
import { type InputOptions, text } from './inputs.ts'
import { type Part, withStart } from './part.ts'

export interface SuggestedOptions<Data = Suggestion['data']>
  extends InputOptions,
    Omit<SuggestionOptions, 'picked' | 'dropped' | 'within'> {
  /** Runs after a pick. */
  picked?: (form: Form, suggestion: Suggestion<Data>) => void
  /** Runs when the text was changed after a pick. */
  dropped?: (form: Form) => void
  within?: (form: Form) => Record<string, unknown>[]
}

/** A free text with suggestions of addresses, firms, names and the like. */
export function suggested<Data = Suggestion['data']>(
  name: string,
  label: string,
  options: SuggestedOptions<Data>,
): Part {
  const part = text(name, label, options)
  return withStart(part, (form) => {
    const { kind, count, bounds, preselects, takesMatch, picked, dropped, within } = options
    suggestFromService(form.field<HTMLInputElement>(name)!, {
      kind,
      count,
      bounds,
      preselects,
      takesMatch,
      within: within && (() => within(form)),
      picked: (suggestion) => picked?.(form, suggestion as Suggestion<Data>),
      dropped: () => dropped?.(form),
    })
  })
}

export interface TypeAheadOptions extends InputOptions {
  /** The path that returns earlier entries. */
  path: string
  /** The kind of tips. */
  dt?: string | ((form: Form) => string)
  look?: (tip: Tip) => ReturnType<typeof html>
  picked?: (form: Form, tip: Tip) => void
}

/** A free text with the server's tips. */
export function typeAhead(name: string, label: string, options: TypeAheadOptions): Part {
  const part = text(name, label, options)
  return withStart(part, (form) => {
    const { path, dt = '', look, picked } = options
    const fields = () => ({ tp: 'tip', dt: typeof dt === 'function' ? dt(form) : dt, name, lg: '' })
    suggestTips(form.field<HTMLInputElement>(name)!, {
      path,
      fields,
      look,
      picked: (tip) => picked?.(form, tip),
    })
  })
}

export interface AddressOptions extends InputOptions {
  /** The name under which the picked address is sent. */
  sends?: string
  count?: number
  preselects?: boolean
  /** The field that gets the focus next. */
  next?: string
}

const codeOfCheckedHouse = 2
const streetLevel = 7

/** Converts the service's record of an address for the server. An address below street level counts as checked. */
export const addressRecord = (data: Suggestion['data']) =>
  ({ ...data, ...(Number(data.fias_level) > streetLevel && { qc_house: codeOfCheckedHouse }) }) as Fields

/** An address that must include a house. The service's record of it is sent along. */
export function address(name: string, label: string, options: AddressOptions = {}): Part {
  const { sends = 'dd-address', count, next } = options
  const line = (form: Form) => form.element.querySelector(`[data-full="${CSS.escape(name)}"]`)!
  const picked = (form: Form, { data, unrestricted_value }: Suggestion) => {
    if (!data.house) {
      line(form).textContent = 'Указан не полный адрес'
      return form.focus(name)
    }
    carriedBy(form.element)[sends] = addressRecord(data)
    line(form).textContent = unrestricted_value
    if (next) form.focus(next)
  }
  function dropped(form: Form) {
    delete carriedBy(form.element)[sends]
    line(form).textContent = ''
  }
  const part = suggested(name, label, {
    ...options,
    kind: 'address',
    count,
    hint: html`<span data-full=${name}>${options.hint ?? nothing}</span>`,
    picked,
    dropped,
  })
  return withStart(part, (form) => {
    form.visit.on(form.element, 'filled', () => form.text(name) || dropped(form))
    carriedBy(form.element)
  })
}
