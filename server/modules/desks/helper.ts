import {
  type Endpoint,
  type Entry,
  type Firm,
  matching,
  numberOf,
  recordOf,
  type SentRecord,
  takes,
  textOf,
} from '../../authoring.ts'
import type { Desk } from './requests/desk.ts'
import { absenceOf, personRecord } from './requests/people.ts'
import { callsFrom } from './requests/reading.ts'

interface HelperFeed {
  /** The names in `d` besides `input`. */
  takes?: string[]
  entries(firm: Firm, asked: SentRecord, typed: string): Entry[]
}

interface Helper {
  /** Select lists by `d[input]`. */
  feeds: Record<string, HelperFeed>
  /** By `onAgree`: why the record of an id is not served; nothing when it is. */
  checks: Record<string, (firm: Firm, id: number) => string | undefined>
  /** Single queries by `type`. */
  queries: Record<string, Endpoint>
}

const feedEndpoint = ({ takes: names = [], entries }: HelperFeed): Endpoint => ({
  handle({ fields, firm }) {
    const found = entries(firm, recordOf(fields.d), textOf(fields.q))
    const size = numberOf(fields.lim) || 25
    const from = (Math.max(numberOf(fields.page), 1) - 1) * size
    return { items: found.slice(from, from + size), total_count: found.length }
  },
  unknown: ({ fields }) =>
    Object.keys(recordOf(fields.d))
      .filter((name) => name !== 'input' && !names.includes(name))
      .map((name) => `field "d[${name}]": name it in takes of the desk's feed`),
})

const checkEndpoint = (check: Helper['checks'][string]) =>
  takes(['onAgree', 'id'], ({ fields, firm }) => {
    const mess = check(firm, numberOf(fields.id))
    return mess ? { ok: false, mess } : { ok: true }
  })

/** One path answers all selects and small queries of a desk. */
export function deskHelper({ feeds, checks, queries }: Helper): Endpoint {
  function endpointFor({ d, onAgree, type }: SentRecord): Endpoint | undefined {
    const [feed, check] = [feeds[textOf(recordOf(d).input)], checks[textOf(onAgree)]]
    if (feed) return feedEndpoint(feed)
    return check ? checkEndpoint(check) : queries[textOf(type)]
  }
  return {
    handle: (call) => endpointFor(call.fields)?.handle(call) ?? {},
    unknown: (request) =>
      endpointFor(request.fields)?.unknown(request) ?? [
        `request ${JSON.stringify(request.fields)}: name it in the desk's helper`,
      ],
  }
}

/** The houses from which the caller has called before stand first. */
export const addressFeed = (desk: Desk): HelperFeed => ({
  takes: ['phone'],
  entries(firm, asked, typed) {
    const known = callsFrom(desk, firm, textOf(asked.phone)).map(({ address_id }) => address_id)
    const rank = ({ id }: Entry) => Number(!known.includes(Number(id)))
    return matching({ of: `${desk.name}/address` }, asked, typed, firm).sort(
      (one, other) => rank(one) - rank(other),
    )
  },
})

export const stuffContacts = takes(['type', 'id'], ({ fields, firm }) => ({
  ...personRecord(firm, numberOf(fields.id)),
  vocation: absenceOf(firm, numberOf(fields.id)),
}))

export const handOffFields = ['type', 'id', 'address', 'front', 'rtype', 'rphone', 'rrname'] as const
