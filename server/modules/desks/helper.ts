/*
 * Gathers a desk's select lists, checks and small queries behind one endpoint, and offers
 * ready-made feeds for them. Each request is matched to its endpoint by its fields, once for
 * handling and once for reporting unknown names, so both follow the same choice. Feeds return
 * entries, which are then shaped into a select-list reply in one place.
 */
import {
  type Endpoint,
  type Entry,
  type Feed,
  type Firm,
  matching,
  numberOf,
  recordOf,
  type SentRecord,
  selectList,
  takes,
  textOf,
} from '#server/authoring.ts'
import type { Desk } from './requests/desk.ts'
import { absenceOf, personRecord } from './requests/people.ts'
import { callsFrom } from './requests/reading.ts'

export interface HelperFeed {
  /** The names in `d` besides `input`. */
  takes?: string[]
  /**
   * `asked` is the request's `d` with the other chosen fields, and `typed` is the search text from
   * `q`.
   */
  entries(firm: Firm, asked: SentRecord, typed: string): Entry[]
}

interface Helper {
  /** Select lists by `d[input]`. */
  feeds: Record<string, HelperFeed>
  /** Checks by `onAgree`: why the lift, house or intercom with this id is not served; nothing if it is. */
  checks: Record<string, (firm: Firm, id: number) => string | undefined>
  /** Single queries by `type`, or by `tp` for typing tips. */
  queries: Record<string, Endpoint>
}

const feedEndpoint = ({ takes: names = [], entries }: HelperFeed): Endpoint => ({
  handle({ fields, firm }) {
    const found = entries(firm, recordOf(fields.d), textOf(fields.q))
    // Of `d`, just `addStart` is passed on, as an empty object when absent; the other names were
    // for `entries`.
    return selectList(found, { ...fields, d: { addStart: recordOf(fields.d).addStart ?? {} } })
  },
  // `input` and `addStart` belong to the protocol of the selects, so a feed needn't list them in
  // `takes`.
  unknown: ({ fields }) =>
    Object.keys(recordOf(fields.d))
      .filter((name) => !['input', 'addStart', ...names].includes(name))
      .map((name) => `field "d[${name}]": name it in takes of the desk's feed`),
})

const checkEndpoint = (check: Helper['checks'][string]) =>
  takes(['onAgree', 'id', 'complaints', 'front'], ({ fields, firm }) => {
    const mess = check(firm, numberOf(fields.id))
    return mess ? { ok: false, mess } : { ok: true }
  })

/** One path answers all selects and small queries of a desk. */
export function deskHelper({ feeds, checks, queries }: Helper): Endpoint {
  // A feed wins over a check, and a check over a query. `tp` is consulted only when `type` is
  // absent.
  function endpointFor({ d, onAgree, type, tp }: SentRecord): Endpoint | undefined {
    const [feed, check] = [feeds[textOf(recordOf(d).input)], checks[textOf(onAgree)]]
    if (feed) return feedEndpoint(feed)
    return check ? checkEndpoint(check) : queries[textOf(type ?? tp)]
  }
  return {
    // A request that matches nothing gets an empty object here, while `unknown` below reports it
    // with its fields.
    handle: (call) => endpointFor(call.fields)?.handle(call) ?? {},
    unknown: (request) =>
      endpointFor(request.fields)?.unknown(request) ?? [
        `request ${JSON.stringify(request.fields)}: name it in the desk's helper`,
      ],
  }
}

/** Until something is typed, addresses from which the caller has called before come first. */
export const addressFeed = (desk: Desk): HelperFeed => ({
  takes: ['phone'],
  entries(firm, asked, typed) {
    const found = matching({ of: `${desk.name}/address` }, asked, typed, firm)
    // Once something is typed, the order given by `matching` stands.
    if (typed) return found
    const known = callsFrom(desk, firm, textOf(asked.phone)).map(({ address_id }) => address_id)
    // Known addresses rank 0 and the others 1. Sorting is stable, so within each group the order
    // from `matching` is kept.
    const rank = ({ id }: Entry) => Number(!known.includes(Number(id)))
    return found.sort((one, other) => rank(one) - rank(other))
  },
})

/**
 * Adapts a plain record feed. It declares no `takes`, so a feed that reads further names from `d`
 * must add them, as `elevators` does below.
 */
export const recordFeed = (feed: Feed): HelperFeed => ({
  entries: (firm, asked, typed) => matching(feed, asked, typed, firm),
})

const dismissed = 9

/**
 * Matches the position by its exact text and leaves out dismissed staff.
 */
export const staffFeed = (position: string) =>
  recordFeed({ of: 'system/users', where: ({ funct, status }) => funct === position && status !== dismissed })

/** The entrances of an address and the lifts or intercoms in them. */
export const unitFeeds = (path: string): Record<'fronts' | 'elevators', HelperFeed> => ({
  fronts: {
    takes: ['address'],
    // The set removes repeats, since several units can share an entrance. Entrances are compared
    // as text from the start: typing 1 finds 1 and 10, but not 21.
    entries: (firm, { address }, typed) =>
      [
        ...new Set(
          firm
            .table(path)
            .pointingAt('address_id', numberOf(address))
            .map(({ front }) => String(front)),
        ),
      ]
        .filter((front) => front.startsWith(typed))
        .map((front) => ({ id: front, title: front })),
  },
  elevators: {
    ...recordFeed({
      of: path,
      // An entrance that is blank or 0 doesn't narrow the list, so the units of the whole address
      // are offered.
      where: (unit, { address, front }) =>
        unit.address_id === numberOf(address) && (!numberOf(front) || unit.front === numberOf(front)),
    }),
    takes: ['address', 'front'],
  },
})

/**
 * `vocation` comes after the spread, so the absence found here replaces a column of that name in
 * the person's record.
 */
export const stuffContacts = takes(['type', 'id'], ({ fields, firm }) => ({
  ...personRecord(firm, numberOf(fields.id)),
  vocation: absenceOf(firm, numberOf(fields.id)),
}))

/**
 * `as const` keeps the names as literal types and makes the list read-only to the type checker.
 */
export const handOffFields = ['type', 'id', 'address', 'front', 'rtype', 'rphone', 'rrname'] as const
