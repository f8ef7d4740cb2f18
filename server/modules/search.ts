import { defineModule, type Feed, matching, takes, textOf } from '#server/authoring.ts'
import { Status } from './laboratory/codes.ts'

/** The groups of the search over the whole system. A hit reads as the record does in a select list. */
const groups: Record<string, Feed> = {
  addresses: { of: 'system/kladr' },
  clients: { of: 'customers' },
  contracts: { of: 'customers/contracts' },
  staff: { of: 'system/users' },
  protocols: { of: 'laboratory/requests/data', where: ({ pstat }) => Number(pstat) >= Status.new },
  si: { of: 'laboratory/measuring' },
}

const mostFound = 7

export default defineModule({
  everybodyMay: 'all',
  handlers: {
    'system/globalsearch': takes(['q'], ({ firm, fields }) => {
      const typed = textOf(fields.q).trim()
      if (!typed) return {}
      const found = Object.entries(groups).map(
        ([group, feed]) => [group, { items: matching(feed, {}, typed, firm).slice(0, mostFound) }] as const,
      )
      return Object.fromEntries(found.filter(([, { items }]) => items.length))
    }),
  },
})
