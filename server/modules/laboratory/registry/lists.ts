/*
 * Computes two lists for the work with the registry: protocols that are approved or published, and
 * verifications and absences still to be reported. For each, an entity describes the columns and a
 * function derives the rows from the firm's tables. The second list merges two tables under one
 * range of ids, and `recordReported` splits that range again to mark the right source record.
 */
import {
  date,
  derivedList,
  entity,
  escaped,
  type Firm,
  number,
  type RecordOf,
  reference,
  russianDate,
  text,
} from '#server/authoring.ts'
import { absences } from '../../staff/absences.ts'
import { users } from '../../staff/users.ts'
import { assessments, Status } from '../codes.ts'
import { instruments } from '../instruments/instruments.ts'
import { verifications } from '../instruments/verifications.ts'
import { Signature, signersOf } from '../protocols/journal/signers.ts'
import { protocols } from '../protocols/protocols.ts'
import { lifts } from '../requests/lifts.ts'
import { laboratoryDepartment } from './federal.ts'
import { addressState } from './records.ts'

/**
 * Sums up scan and signatures in one code: 0 without a scan, 1 for a scan other than the last
 * generated one, 3 for the generated one, 6 when partly signed, 7 when fully signed.
 */
function scanState(lift: RecordOf<typeof lifts.fields>, protocol: RecordOf<typeof protocols.fields>): number {
  if (!protocol.scan_prot) return 0
  const signed = signersOf(lift, protocol).map(({ state }) => state === Signature.signed)
  // Signatures outweigh the origin of the scan. Signed, signed and unsigned give 6; an empty list
  // of signers falls through to the comparison below.
  if (signed.includes(true)) return signed.includes(false) ? 6 : 7
  return protocol.scan_prot === protocol.scan_made ? 3 : 1
}

/**
 * In the `tp` scope 'sender' selects the published protocols, another value the approved ones.
 */
const protocolRows = entity({
  path: 'laboratory/fgis/list/protocols',
  actions: {
    // Sends every value of a protocol row as text: 0 becomes '0', null becomes ''. Rows without
    // `prnum` pass unchanged.
    list: (reply) => ({
      ...reply,
      rows: reply.rows.map((row) =>
        'prnum' in row
          ? Object.fromEntries(Object.entries(row).map(([name, value]) => [name, String(value ?? '')]))
          : row,
      ),
    }),
  },
  fields: {
    status: number(),
    city: text(),
    citydist: text(),
    address: reference('system/kladr'),
    front: text(),
    fgisadr: number(),
    has_prot: number(),
    hasScanProt: number(),
    scan_prot: text(),
    tp: number({ codes: assessments }),
    prnum: text(),
    pdate: date(),
    tdate: date(),
    sip: reference('system/users'),
    psucc: reference('system/users'),
    mtn: text(),
    client: reference('customers'),
    dsing: date(),
    rid: number(),
    aid: number(),
    comment: text(),
    fgisid: number(),
    can_pub: number(), // 0: nothing is left to publish
  },
  search: ['address', 'city', 'prnum', 'client', 'comment'],
  scopes: { tp: ({ status }, sent) => status === (sent === 'sender' ? Status.published : Status.approved) },
})

export const protocolsList = derivedList(protocolRows, (firm) =>
  [...firm.table(protocols)].flatMap((protocol) => {
    const { id, psucc, scan_prot, fgisid } = protocol
    const lift = firm.table(lifts).find(id)
    // Also drops a protocol whose lift is not found, since undefined equals neither status.
    if (lift?.pstat !== Status.approved && lift?.pstat !== Status.published) return []
    const { pstat, address, front, prnum, pdate, tdate, sip, mtn, comment } = lift
    // These are not read from the lift itself but from its joins, hence the conversions to the
    // column types below.
    const { city, citydist, tp, rid, rcid, raid, reqdat } = lifts.joins?.(lift, firm) ?? {}
    // `mtn` loses its first five characters and then its leading zeros: a remainder of 00123 gives
    // '123', a zero or non-numeric one gives ''.
    return {
      ...{ id, status: pstat, address, front, prnum, pdate, tdate, sip, psucc, comment, scan_prot, fgisid },
      city: String(city),
      citydist: String(citydist),
      tp: Number(tp),
      rid: Number(rid),
      client: Number(rcid),
      aid: Number(raid),
      dsing: String(reqdat),
      mtn: String(Number(mtn.slice(5)) || ''),
      fgisadr: addressState(firm, address),
      has_prot: scanState(lift, protocol),
      hasScanProt: scan_prot ? 1 : 0,
      can_pub: Number(pstat === Status.approved),
    }
  }),
)

/**
 * `pid` is our id of the instrument or person, `fid` the registry's, empty while unbound.
 * `description` holds markup, so stored free text has to be escaped before it goes in.
 */
const otherRows = entity({
  path: 'laboratory/fgis/list/other',
  actions: { list: 'rows' },
  fields: { tp: text(), title: text(), description: text(), pid: number(), fid: text() },
})

/** Ids above this belong to absences, the others to verifications. */
const firstAbsence = 1_000_000

/** Verifications and absences that were not sent to the registry yet. */
export const otherData = (firm: Firm) => [
  ...[...firm.table(verifications)]
    .filter(({ in_fgis }) => !in_fgis)
    .map(({ id, sid, nsvid, dver, dend }) => ({
      id,
      tp: 'verification',
      title: firm.captionOf(instruments.path, sid),
      description: `<b>${escaped(nsvid)}</b> от ${russianDate(dver)}, действует до ${russianDate(dend)}`,
      pid: sid,
      fid: firm.table(instruments).find(sid)?.fgisid ?? '',
    })),
  ...[...firm.table(absences)]
    .filter(
      ({ uid, in_fgis }) => !in_fgis && firm.table(users).find(uid)?.department === laboratoryDepartment,
    )
    .map(({ id, uid, bstart, bend }) => ({
      id: firstAbsence + id,
      tp: 'vocation',
      title: firm.captionOf(users.path, uid),
      description: `С <b>${russianDate(bstart)}</b> по <b>${russianDate(bend)}</b>`,
      pid: uid,
      fid: firm.table(users).find(uid)?.fgisid ?? '',
    })),
]

export const otherList = derivedList(otherRows, otherData)

/**
 * Undoes the offset from `otherData`: 1000005 marks absence 5, while 1000000 and below mark a
 * verification. Verification ids must therefore not pass that bound.
 */
export function recordReported(firm: Firm, id: number): void {
  if (id > firstAbsence) firm.table(absences).change(id - firstAbsence, { in_fgis: 1 })
  else firm.table(verifications).change(id, { in_fgis: 1 })
}
