import {
  type Call,
  type Firm,
  number,
  numberOf,
  reference,
  type Sent,
  type Values,
} from '../../../../authoring.ts'
import { lifts } from '../../requests/lifts.ts'
import { awaitsSignatureOf, signingState } from './signers.ts'

type Protocol = Values & { id: number }

const liftOf = ({ id }: Protocol, firm: Firm) => firm.table(lifts).find(id)

function joins(protocol: Protocol, firm: Firm): Values {
  const lift = liftOf(protocol, firm)
  if (!lift) return {}
  const joined = lifts.joins?.(lift, firm)
  return {
    ...lift,
    ...joined,
    status: lift.pstat,
    etp: signingState(lift, protocol),
    has_prot: protocol.scan_prot ? 1 : 0,
    mtn: Number(lift.mtn.slice(5)) || '',
    contract: joined?.raid ?? 0,
  }
}

/** What makes the protocols a journal: the columns of their lifts and requests, and what narrows it. */
export const journalListing = {
  joins,
  joinedAs: {
    ...lifts.fields,
    ...lifts.joinedAs,
    status: number(),
    etp: number(),
    contract: reference('customers/contracts'),
  },
  search: ['address', 'city', 'idnum', 'prnum', 'sip', 'scid', 'owner', 'rcid', 'comment'],
  scopes: {
    /** A lift that was taken out of its request takes its protocol along. */
    exists: (protocol: Protocol, _sent: Sent, { firm }: Call) => liftOf(protocol, firm) !== undefined,
    address: (protocol: Protocol, sent: Sent, { firm }: Call) =>
      !sent || liftOf(protocol, firm)?.address === numberOf(sent),
    cid: (protocol: Protocol, sent: Sent, { firm }: Call) =>
      !sent || joins(protocol, firm).rcid === numberOf(sent),
    ptp: (protocol: Protocol, sent: Sent, { firm }: Call) =>
      !sent || joins(protocol, firm).tp === numberOf(sent),
    toSign: (protocol: Protocol, sent: Sent, { firm, uid }: Call) =>
      !sent || awaitsSignatureOf(uid, liftOf(protocol, firm) ?? {}, protocol),
  },
}
