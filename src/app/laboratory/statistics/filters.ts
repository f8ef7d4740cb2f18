import type { Fields } from '#lib/server/fields.ts'
import { type LiftKey, liftFields, liftHelper, parentOf } from '../lifts/fields.ts'
import { requestsPath } from '../requests/request.ts'

interface Filter {
  /** The name under which the chosen id is sent. */
  key: string
  name: string
  /** The path of its list, and what the server calls the list. */
  url: string
  input: string
  /** It is offered only beside a chip of this filter, whose value goes to the list as `parentUni`. */
  parent?: string
  parentUni?: string
}

export interface Chip {
  filter: Filter
  value: string
  text: string
}

const ofLift = (key: LiftKey, name: string = liftFields[key].label): Filter => ({
  key,
  name,
  url: liftHelper,
  input: key,
  parent: parentOf(key),
  parentUni: 'parm1',
})

const filters: Filter[] = [
  { key: 'cid', name: 'Заказчик', url: `${requestsPath}/helper`, input: 'cidlist' },
  { key: 'aid', name: 'Договор', url: `${requestsPath}/helper`, input: 'aidlist', parent: 'cid' },
  ofLift('owner'),
  ofLift('uowner'),
  ofLift('scid'),
  ofLift('prorab'),
  ofLift('sip', 'Специалист'),
]

const chipOf = (chips: Chip[], key: string) => chips.find(({ filter }) => filter.key === key)

export const offeredBeside = (chips: Chip[]): Filter[] =>
  filters.filter(({ key, parent }) => !chipOf(chips, key) && (!parent || chipOf(chips, parent)))

export const listParameters = ({ input, parent, parentUni }: Filter, chips: Chip[]): Fields => ({
  input,
  ...(parent && { [parentUni ?? parent]: chipOf(chips, parent)?.value }),
})

/** A chip takes those that depend on it along. */
export const without = (chips: Chip[], { filter: { key } }: Chip): Chip[] =>
  chips.filter(({ filter }) => filter.key !== key && filter.parent !== key)
