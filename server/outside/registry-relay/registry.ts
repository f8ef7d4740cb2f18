/*
 * Answers the calls that the relay passes on to the laboratory registry. The request type and the
 * path, with its number replaced by `#`, pick a handler from one table, and the handler gets the
 * firm, the request data and that number. Drafts live in the firm's own registry table: one is
 * created, found by search, then either sent or removed. What can't be served is thrown as a
 * `Refusal`, which the caller turns into an HTTP reply.
 */
import { today } from '../../engine/definition/dates.ts'
import { Refusal } from '../../engine/definition/definitions.ts'
import type { Firm } from '../../engine/firm.ts'
import { uidOfToken } from '../../engine/sessions.ts'
import { numberOf, recordOf, type SentRecord, textOf } from '../../http/fields.ts'
import { protocols } from '../../modules/laboratory/protocols/protocols.ts'
import {
  registryDrafts,
  registryEmployees,
  registryEquipment,
  registryProtocols,
} from '../../modules/laboratory/registry/federal.ts'
import { searchRegister } from './fias.ts'
import { sampleOrganisation } from './key.ts'

interface RegistryCall {
  firm: Firm
  data: SentRecord
  /** The number in the path. */
  id: number
}

/**
 * The laboratory search hands out this id, and the address, employee and equipment answers return
 * rows for no other, so a caller must search first.
 */
const laboratoryId = 21_001

const laboratoryAddresses = [
  { id: 31, full_address: '117292, г Москва, ул Профсоюзная, д 12' },
  { id: 32, full_address: '117292, г Москва, ул Кржижановского, д 5' },
]

/**
 * Only the first column's `search` counts, and it must equal the document number exactly; a
 * request without columns finds nothing.
 */
function findLaboratory({ data }: RegistryCall) {
  const [{ search } = {}] = Object.values(data.columns ?? []).map((column) => recordOf(column))
  return {
    items: search === sampleOrganisation.documentNumber ? [{ id: laboratoryId, regNumber: search }] : [],
  }
}

/**
 * The token in the data must belong to a session of the firm, because the scan is read from the
 * firm's protocols.
 */
function storeScan({ firm, data }: RegistryCall) {
  if (!uidOfToken(firm, textOf(data.token)))
    throw new Refusal(502, { mess: 'Сервер не выдал скан протокола' })
  // A protocol that is not found or has no scan gives an empty object, so the caller must check
  // for `id` rather than for an error.
  const protocol = firm.table(protocols).find(numberOf(data.id))
  return protocol?.scan_prot ? { id: `scan-${protocol.id}` } : {}
}

/** Like the registry, it accepts a protocol that it already has. */
function createDraft({ firm, data }: RegistryCall) {
  // Every field is read from `requisites`, but only the protocol number and the id of the
  // laboratory's address are required; the others are stored as text whatever they hold.
  const { protocolNumber, protocolDate, customerName, objectAddress, laboratoryAddress } = recordOf(
    data.requisites,
  )
  if (!protocolNumber || !recordOf(laboratoryAddress).id)
    throw new Refusal(400, { mess: 'Не заполнены реквизиты протокола' })
  const { id } = firm.table(registryProtocols).add({
    prnum: textOf(protocolNumber),
    pdate: textOf(protocolDate),
    addr: textOf(objectAddress),
    cname: textOf(customerName),
  })
  return { id }
}

/** `offset` counts pages. */
function searchProtocols({ firm, data }: RegistryCall) {
  // With any `dataStatus` the search covers the drafts alone, otherwise the whole table.
  const found = data.dataStatus ? registryDrafts(firm) : [...firm.table(registryProtocols)]
  // With a limit of 10 and an offset of 2, the slice takes rows 20 to 29. A page past the end
  // comes back empty.
  const [limit, page] = [numberOf(data.limit), numberOf(data.offset)]
  const items = found.slice(page * limit, (page + 1) * limit).map(({ id, prnum, pdate, cname }) => ({
    id,
    protocolNumber: prnum,
    protocolDate: pdate,
    customerName: cname,
  }))
  return { items }
}

/**
 * Guards sending and removing. A missing row gives `undefined`, which is not 0 either, so an
 * unknown number and a protocol already published get the same refusal.
 */
function demandDraft({ firm, id }: RegistryCall): void {
  if (firm.table(registryProtocols).find(id)?.published !== 0)
    throw new Refusal(400, { mess: 'Черновик не найден' })
}

/**
 * The check must come before the change: once `published` is 1, a second sending or a removal of
 * the same protocol is refused.
 */
function sendDraft(call: RegistryCall) {
  demandDraft(call)
  call.firm.table(registryProtocols).change(call.id, { published: 1 })
  return { id: call.id, sendDate: today() }
}

/**
 * Only a draft can go; the check throws before the table is touched.
 */
function removeDraft(call: RegistryCall) {
  demandDraft(call)
  call.firm.table(registryProtocols).remove(call.id)
  return { ok: true }
}

/**
 * The id is that of a piece of equipment, not of the laboratory. An unknown one gives an empty
 * object, without the nested `data`.
 */
function instrumentCard({ id }: RegistryCall) {
  const instrument = registryEquipment().find((one) => one.id === id)
  if (!instrument) return {}
  const { equipment_name: title, factory_number, inventory_number, dateIn } = instrument
  const table = { factory_number, inventory_number, dateIn }
  return {
    data: { details: { head: { content: { title } }, tabs: { generalInfo: { content: { table } } } } },
  }
}

/** By request type and path; `#` stands for a number. */
const answers: Record<string, (call: RegistryCall) => unknown> = {
  'post api/v1/ral/common/showcases/get': findLaboratory,
  'get api/v1/ral/common/companies/#': ({ id }) => ({
    id,
    addresses: id === laboratoryId ? laboratoryAddresses : [],
  }),
  'post nsi/api/oksm/#/get': ({ id }) => ({ id, shortName: 'РОССИЯ', alpha2: 'RU' }),
  'post nsi/api/fiasAddrobj/get': ({ firm, data }) => searchRegister(firm, data),
  'post nsi/api/fiasHouse/get': ({ firm, data }) => searchRegister(firm, data),
  'ScanProt api/v1/storage/common/files': storeScan,
  'post api/v1/rpi/common/protocols': createDraft,
  'post api/v1/rpi/common/showcases/get': searchProtocols,
  'post api/v1/rpi/common/protocols/#/send': sendDraft,
  'delete api/v1/rpi/common/protocols/#': removeDraft,
  'get development/api/employees/protocol/get': ({ data }) =>
    numberOf(data.id) === laboratoryId ? registryEmployees() : [],
  'get development/api/equipments/protocol/#': ({ id }) => (id === laboratoryId ? registryEquipment() : []),
  'get development/equipments/details/#': instrumentCard,
}

/**
 * Matches digits that fill a whole path segment, so the 1 of `v1` stays. The slashes are only
 * looked at, not consumed, and `protocols/57/send` becomes `protocols/#/send`. Without the `g`
 * flag just the first such number is replaced.
 */
const numberInPath = /(?<=\/)\d+(?=\/|$)/

/**
 * The same pattern builds the key and reads the number, so the two agree. In a path without a
 * number `id` is NaN, and the handlers of such paths don't use it.
 */
export function askRegistry(firm: Firm, type: string, url: string, data: SentRecord): unknown {
  const answer = answers[`${type} ${url.replace(numberInPath, '#')}`]
  if (!answer) throw new Refusal(404, {})
  return answer({ firm, data, id: Number(numberInPath.exec(url)?.[0]) })
}
