/*
 * Serves the journal's list of protocols as rows of plain text, and counts the protocols that wait
 * for a user's signature. A call passes through the cache to block, which adjusts the filter, lets
 * the general listing do the work and then narrows the rows. Single rows for edits, papers and
 * reports come from the same conversion.
 */
import {
  type Call,
  type Endpoint,
  type Firm,
  isRecord,
  listEndpoint,
  listOf,
  recordOf,
  type Values,
} from '#server/authoring.ts'
import { lifts } from '../../requests/lifts.ts'
import { protocols } from '../protocols.ts'
import { awaitsSignatureOf } from './signers.ts'

const references = 'address sip sip2 trainee expr scid prorab ltp factory owner uowner rcid contract'.split(
  ' ',
)

/**
 * Each reference gives two columns, its id and its caption: owner and owner_txt.
 */
const rowFields = [
  ...references.flatMap((name) => [name, `${name}_txt`]),
  ...'id status etp city citydist front idnum prnum pdate files tp gost tdate has_act w_print has_prot'.split(
    ' ',
  ),
  ...'mtn branch maindrive gp speed stops ystart reqdat dopn dop1 dop2 dop3 comment rid mname'.split(' '),
  ...['prorab_email', 'uowner_email'],
]

/**
 * Missing and null values become '', so readers of a row must turn status or id back into numbers.
 */
const asText = (row: Values) => Object.fromEntries(rowFields.map((name) => [name, String(row[name] ?? '')]))

export const journalRow = (firm: Firm, id: number) => asText(firm.table(protocols).shown(id) ?? {})

const listing = listEndpoint(protocols)

/** In the filter of signing states, this code means protocols that wait for the user's own signature. */
const ownSignature = '99'

function block(call: Call) {
  const { etp, ...others } = recordOf(call.fields.filterModel)
  const isToSign = listOf(recordOf(etp).values).includes(ownSignature)
  // The code 99 replaces the whole etp filter with the toSign scope, so other codes chosen beside
  // it have no effect.
  const reply = listing.handle(
    isToSign ? { ...call, fields: { ...call.fields, filterModel: others, toSign: '1' } } : call,
  )
  if (!isRecord(reply) || !Array.isArray(reply.rows)) return reply
  // Only rows that carry mname are converted; rows of another shape pass through unchanged.
  return { ...reply, rows: reply.rows.map((row) => (isRecord(row) && 'mname' in row ? asText(row) : row)) }
}

/**
 * The user is part of the key because the toSign scope gives each user different rows.
 */
export const journalList: Endpoint = {
  // Cached, because making the wide rows takes longer than showing them.
  handle: (call) => call.firm.cached(`journal ${call.uid} ${JSON.stringify(call.fields)}`, () => block(call)),
  unknown: listing.unknown,
}

/**
 * Uses the same test as the toSign scope, so the count and the filtered list agree on what waits
 * for a signature.
 */
export const countToSign = ({ firm, uid }: Pick<Call, 'firm' | 'uid'>) =>
  firm.cached(
    `to sign ${uid}`,
    () =>
      [...firm.table(protocols)].filter((protocol) =>
        awaitsSignatureOf(uid, firm.table(lifts).find(protocol.id) ?? {}, protocol),
      ).length,
  )
