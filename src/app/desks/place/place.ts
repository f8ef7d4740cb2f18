import type { CodeTable } from '#lib/data/codes.ts'
import type { LookupOptions } from '#lib/form/fields.ts'
import type { Reply } from '#lib/server/request.ts'

/** One step from a house down to what is broken. */
export interface Level extends Pick<LookupOptions, 'input' | 'by' | 'needs' | 'width' | 'tip'> {
  /** Its field in the form. */
  name: string
  label: string
  /** How the helper is asked whether it is served, and the line that says why not. */
  check?: { onAgree: string; line: 'StatusAddress' | 'StatusElevator' }
}

/** How a desk names a place, from the address down. */
export interface Place {
  helper: string
  levels: Level[]
  /** The helper's query for the requests of the last level, and how they are listed. */
  requests: { type: string; heading: string; types: CodeTable; shows: 'lift state' | 'caller' }
  /** The place that a reply of the server names. */
  picksIn(reply: Reply): Picks
}

const needs = { address_id: 'Сначала нужно указать адрес' }

/** Address, entrance and lift; `onAgree` names the check of the last one. */
export const liftLevels = (onAgree: string): Level[] => [
  {
    name: 'address_id',
    label: 'Полный адрес дома',
    tip: 'Адрес установки',
    input: 'addresses',
    width: 8,
    check: { onAgree: 'address', line: 'StatusAddress' },
  },
  { name: 'front', label: 'Подъезд', input: 'fronts', by: { address: 'address_id' }, needs, width: 4 },
  {
    name: 'lift',
    label: 'Лифт',
    input: 'elevators',
    by: { address: 'address_id', front: 'front' },
    needs,
    width: 8,
    check: { onAgree, line: 'StatusElevator' },
  },
]

export interface Picked {
  value: string
  label: string
}

/** By level; undefined for one that isn't known. */
export type Picks = (Picked | undefined)[]

/** Nothing for an empty value and for 0. */
export const pick = (value: unknown, label: unknown = value): Picked | undefined =>
  value && value !== '0' ? { value: String(value), label: String(label || value) } : undefined

export interface Verdict {
  ok?: boolean | number
  /** Why it is not served. */
  mess?: string
}

export interface RequestAtPlace {
  id: number
  num: number
  begindat: string
  rtype?: number
  typecomplaint?: number
  work?: number
  complaint?: string
  answer?: string
  comments?: string
  flat?: string
  rrname?: string
  rphone?: string
  enddat?: string
  /** The stop code's title. */
  stopcode?: string
  /** Closed a short while ago. */
  fresh?: boolean | number
}

export interface RequestsAtPlace {
  /** What dispatchers should know about the lift. */
  comment?: string
  list?: RequestAtPlace[]
  closed?: RequestAtPlace[]
}
