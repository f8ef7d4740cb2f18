/*
 * Flattens a lift and the protocol stored under the same id into one record for the page.
 * `headerOf` merges the two and follows the lift's references to people, customers and the
 * factory; `recordOf` adds the test document. An absent lift or protocol is read as an empty one,
 * so its fields come out as null or a default.
 */
import type { Firm, Values } from '#server/authoring.ts'
import { documentsOf, kindSets } from '../regulations/cards.ts'
import { lifts } from '../requests/lifts.ts'
import { documentOf } from './documents.ts'
import { protocols } from './protocols.ts'

export const staffFields = ['sip', 'sip2', 'trainee', 'expr']
export const partyFields = ['scid', 'prorab', 'owner', 'uowner']

const references = [...staffFields, ...partyFields, 'address', 'ltp', 'factory']
const codes = ['maindrive', 'grounding', 'freq', 'door', 'has_lp', 'mr']
const values = ['tdate', 'pdate', 'prnum', 'idnum', 'gp', 'speed', 'stops', 'ystart', 'front', 'comment']
const contacts = ['uni_address', 'prorab_phone', 'prorab_email', 'uowner_phone', 'uowner_email']

/**
 * Pairs each name with its caption field: `owner` gives `owner` and `owner_txt`.
 */
const withTexts = (names: string[]) => names.flatMap((name) => [name, `${name}_txt`])

/** A protocol as its page gets it, without the test document. What is empty is null. */
export function headerOf(firm: Firm, id: number): Values {
  const lift: Values = firm.table(lifts).shown(id) ?? {}
  const own: Values = firm.table(protocols).shown(id) ?? {}
  // Keeps 0 and an empty text as values; a missing field alone becomes null.
  const taken = (from: Values, names: string[]) => names.map((name) => [name, from[name] ?? null])
  // Turns 0 and an empty text into null as well, so a reference that points nowhere goes out as
  // null and not as id 0.
  const orNull = (from: Values, names: string[]) => names.map((name) => [name, from[name] || null])
  // May find nothing, so its callers read the result with `?.` and give a default.
  const linked = (path: string, field: string) => firm.table(path).find(Number(lift[field]))
  // Temperature, humidity and pressure are stored as texts: '0' is truthy and becomes the number
  // 0, while '' becomes null.
  return {
    id,
    ptp: lift.tp ?? null,
    status: lift.pstat ?? null,
    ...Object.fromEntries([
      ...taken(lift, ['gost', ...withTexts(codes)]),
      ...orNull(lift, [...withTexts(references), ...values, ...contacts]),
      ...taken(own, ['rksid', 'mname', 'wparams', 'outId', 'notes']),
      ...taken(own, ['signs1', 'signs2', 'signps', 'cert_status', 'cert_info']),
      ...orNull(own, ['ex_date', 'psucc', 'psucc_txt', 'scan_prot', 'scan_act', 'fgisid']),
      ...['temp', 'hum', 'pressure'].map((name) => [name, own[name] ? Number(own[name]) : null]),
      ...['sip', 'sip2', 'trainee'].map((name) => [`${name}_ava`, linked('system/users', name)?.ava ?? null]),
      ...['prorab', 'uowner'].map((name) => [`${name}_status`, linked('customers/users', name)?.status ?? 0]),
    ]),
    ndl: documentsOf(firm, Number(own.rksid), Number(lift.gost)),
    rk_si: firm.table(kindSets).find(Number(own.rksid))?.rk_si ?? 0,
    appr_txt: own.psucc_txt || null,
    factory_address: linked('system/factory', 'factory')?.address ?? null,
    gps: { count: own.positions ?? 0 },
    files: own.ufiles ?? [],
  }
}

export const recordOf = (firm: Firm, id: number): Values => ({
  ...headerOf(firm, id),
  pdata: documentOf(firm, id),
})
