/*
 * Puts lifts into the lists of a contract or of one of its agreements, and takes them out again.
 * An `aid` of 0 means the contract itself, whose lifts are known by `agreement`; other lists have
 * a row in `bindings` for each lift. `isOffered` tells which lifts a list can take or give up, and
 * `bindLifts` changes the rows and the lifts together.
 */
import {
  entity,
  type Firm,
  listOf,
  number,
  numberOf,
  reference,
  type SentRecord,
  takes,
  text,
  textOf,
  today,
} from '#server/authoring.ts'

const lifts = 'maintenance/elevators'

/** The lifts that an agreement adds or excludes. Those of the contract itself are known by their `agreement`. */
export const bindings = entity({
  path: 'maintenance/contracts/bindings',
  actions: {},
  fields: { aid: number(), to: text(), lift: reference(lifts) },
})

type Binding = Partial<SentRecord>

const entryOf = (firm: Firm, lift: number, { aid, to }: Binding) =>
  firm
    .table(bindings)
    .pointingAt('lift', lift)
    .find((one) => one.aid === numberOf(aid) && one.to === textOf(to))

/** Whether a lift can be put into, or taken out of, the list that the binding names. */
export function isOffered(firm: Firm, lift: { id: number; agreement: number }, binding: Binding): boolean {
  const isCovered = lift.agreement === numberOf(binding.cid)
  const isListed = numberOf(binding.aid) ? Boolean(entryOf(firm, lift.id, binding)) : isCovered
  if (binding.action === 'remove') return isListed
  // The `out` list takes lifts that the contract covers, the other list those it does not. A
  // covered lift without an entry is offered for `out`, as true equals true, but not for `in`.
  return !isListed && isCovered === (binding.to === 'out')
}

/**
 * Ids that are not found are left out of the list.
 */
export const pickedLifts = takes(['elevator'], ({ fields, firm }) => ({
  list: listOf(fields.elevator).flatMap((id) => firm.table(lifts).shown(Number(id)) ?? []),
}))

export const bindLifts = takes(['cid', 'action', 'aid', 'to', 'elevs'], ({ fields, firm }) => {
  const contract = firm.table('customers/contracts').find(numberOf(fields.cid))
  const ids = listOf(fields.elevs).map(Number)
  if (!contract || !ids.length) return { ok: false, title: 'Ошибка', mess: 'Не выбраны лифты' }

  const isAdded = fields.action === 'add'
  const covered = {
    agreement: contract.id,
    client: contract.cid,
    mc: contract.mc,
    actual: 1,
    since: today(),
    until: '',
  }
  const excluded = { actual: 0, until: today() }
  const ofInList = isAdded ? covered : { agreement: 0, client: 0 }
  // Exclusion leaves `agreement` in place, so undoing it only needs the lift to be made actual
  // again.
  const ofOutList = isAdded ? excluded : { actual: 1, until: '' }
  for (const lift of ids) {
    // The old entry goes first in both cases: removal is then done, and adding a lift twice still
    // leaves one row.
    const entry = entryOf(firm, lift, fields)
    if (entry) firm.table(bindings).remove(entry.id)
    if (isAdded && numberOf(fields.aid))
      firm.table(bindings).add({ aid: numberOf(fields.aid), to: textOf(fields.to), lift })
    firm.table(lifts).change(lift, fields.to === 'out' ? ofOutList : ofInList)
  }
  return { ok: true }
})
