import { html, nothing } from 'lit-html'
import { outside } from '../../config.ts'
import { data } from '../../data/settings.ts'
import type { Entry, Source } from '../select/search.ts'
import { type SuggestOptions, suggest } from './suggest.ts'

const kinds = {
  address: 'address',
  party: 'party',
  name: 'fio',
  bank: 'bank',
  email: 'email',
  passportOffice: 'fms_unit',
} as const

/** What the suggestion service offers. */
export interface Suggestion<Data = Record<string, unknown>> {
  value: string
  /** The whole text, such as an address with its postal code. */
  unrestricted_value: string
  data: Data
}

export interface SuggestionOptions extends SuggestOptions {
  kind: keyof typeof kinds
  count?: number
  /** The widest and the narrowest part of an address to suggest: `region`, `city`, `street`, `house` … */
  bounds?: [from: string, to: string]
  /** Limits suggestions to these places. */
  within?: () => Record<string, unknown>[]
  picked?: (suggestion: Suggestion) => void
}

const pause = 250

const secondLine = ({ inn, address, bic }: Record<string, unknown>) => {
  const place = typeof address === 'object' && address ? (address as { value?: string }).value : ''
  return [inn ?? bic, place].filter(Boolean).join(' ')
}

/** The state of a company in the state register, such as `ACTIVE`. */
const statusOf = ({ state }: Record<string, unknown>) =>
  typeof state === 'object' && state && 'status' in state ? state.status : nothing

function entryOf(suggestion: Suggestion, picked: SuggestionOptions['picked']): Entry {
  const { value, data } = suggestion
  const second = secondLine(data)
  return {
    value,
    title: value,
    look: html`${value}${second ? html`<small class="choice-hint" data-status=${statusOf(data)}>${second}</small>` : nothing}`,
    picked: () => picked?.(suggestion),
  }
}

function serviceOf({ kind, count = 10, bounds, within, picked }: SuggestionOptions): Source {
  return {
    pause,
    async find(query) {
      const address = outside('suggestions')
      if (!address || !data.sets.dadata) return { entries: [] }
      const request = {
        query,
        count,
        ...(bounds && { from_bound: { value: bounds[0] }, to_bound: { value: bounds[1] } }),
        ...(within && { locations: within(), restrict_value: true }),
      }
      const answer = await fetch(`${address}suggestions/api/4_1/rs/suggest/${kinds[kind]}`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json', Authorization: `Token ${data.sets.dadata}` },
        body: JSON.stringify(request),
      })
      const { suggestions = [] } = (await answer.json()) as { suggestions?: Suggestion[] }
      return { entries: suggestions.map((suggestion) => entryOf(suggestion, picked)) }
    },
  }
}

/** Suggests addresses, firms, names and the like with the suggestion service. */
export const suggestFromService = (input: HTMLInputElement, options: SuggestionOptions): void =>
  suggest(input, serviceOf(options), options)
