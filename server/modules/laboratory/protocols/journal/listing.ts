/*
 * Supplies the columns, searches and scopes by which the journal lists protocols together with
 * data of their lifts and requests. A protocol and its lift share one id, and everything joined
 * starts from that lookup. joins builds the full set for a row, while joinsOne works out a single
 * column for the scopes and other callers that need just one.
 */
import {
  type Call,
  type Firm,
  number,
  numberOf,
  reference,
  type Sent,
  type Value,
  type Values,
} from '#server/authoring.ts'
import { lifts } from '../../requests/lifts.ts'
import { requests } from '../../requests/requests.ts'
import { awaitsSignatureOf, signingState } from './signers.ts'

type Protocol = Values & { id: number }

const liftOf = ({ id }: Protocol, firm: Firm) => firm.table(lifts).find(id)

type Lift = NonNullable<ReturnType<typeof liftOf>>

/**
 * Columns worked out from the lift, the protocol or the request; they take precedence over a
 * lift's column of the same name.
 */
const derived: Record<string, (lift: Lift, protocol: Protocol, firm: Firm) => Value> = {
  status: ({ pstat }) => pstat,
  etp: signingState,
  has_prot: (_, { scan_prot }) => (scan_prot ? 1 : 0),
  // Takes what follows the fifth character as a number: "2024-03" gives 3. An empty or unreadable
  // value gives ''.
  mtn: ({ mtn }) => Number(mtn.slice(5)) || '',
  contract: ({ zid }, _, firm) => firm.table(requests).find(zid)?.aid ?? 0,
}

/**
 * Tries the derived column, then the lift's own, and calls lifts.joins only if both are null or
 * undefined; 0 and '' count as found.
 */
function joinsOne(protocol: Protocol, firm: Firm, column: string): Value | undefined {
  const lift = liftOf(protocol, firm)
  const own: Values | undefined = lift
  return (
    lift && (derived[column]?.(lift, protocol, firm) ?? own?.[column] ?? lifts.joins?.(lift, firm)[column])
  )
}

function joins(protocol: Protocol, firm: Firm): Values {
  const lift = liftOf(protocol, firm)
  if (!lift) return {}
  // Later entries overwrite earlier ones, so the derived columns must stay last.
  return Object.fromEntries([
    ...Object.entries(lift),
    ...Object.entries(lifts.joins?.(lift, firm) ?? {}),
    ...Object.entries(derived).map(([column, value]) => [column, value(lift, protocol, firm)]),
  ])
}

/** The columns that the journal takes from lifts and requests, and its filters. */
export const journalListing = {
  joins,
  joinsOne,
  joinedAs: {
    ...lifts.fields,
    ...lifts.joinedAs,
    status: number(),
    etp: number(),
    contract: reference('customers/contracts'),
  },
  search: ['address', 'city', 'idnum', 'prnum', 'sip', 'scid', 'owner', 'rcid', 'comment'],
  scopes: {
    /** Leaves out protocols whose lifts were removed from their request. */
    exists: (protocol: Protocol, _sent: Sent, { firm }: Call) => liftOf(protocol, firm) !== undefined,
    // In this scope and the ones below, an empty value sent means no restriction.
    address: (protocol: Protocol, sent: Sent, { firm }: Call) =>
      !sent || liftOf(protocol, firm)?.address === numberOf(sent),
    cid: (protocol: Protocol, sent: Sent, { firm }: Call) =>
      !sent || joinsOne(protocol, firm, 'rcid') === numberOf(sent),
    ptp: (protocol: Protocol, sent: Sent, { firm }: Call) =>
      !sent || joinsOne(protocol, firm, 'tp') === numberOf(sent),
    // Depends on the calling user, so a result filtered by it must not be shared between users.
    toSign: (protocol: Protocol, sent: Sent, { firm, uid }: Call) =>
      !sent || awaitsSignatureOf(uid, liftOf(protocol, firm) ?? {}, protocol),
  },
}
