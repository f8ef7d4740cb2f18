/*
 * Serves the client between our tables and the registry. Some handlers hand out what the registry
 * needs (`addressget`, `protget`, `getinfobyfid`); the others store what came of it through the
 * functions of `records.ts`. For a protocol the usual path is `protget`, then `saveid` with the id
 * that the registry gave, and later `waspublick` or `wasremove`. From `saveid` on, these requests
 * name the protocol by the registry's id.
 */
import { defineModule, listOf, numberOf, recordOf, takes, textOf } from '#server/authoring.ts'
import { registerChain } from '#server/outside/registry-relay/fias.ts'
import { addresses } from '../../addresses/addresses.ts'
import { Status } from '../codes.ts'
import { protocolOf, path as protocolsPath, refusal } from '../protocols/protocols.ts'
import { lifts } from '../requests/lifts.ts'
import { requisitesOf } from './federal.ts'
import {
  AddressState,
  demandApproved,
  importInstrument,
  protocolWith,
  recordDraft,
  recordPublished,
  recordRemoved,
  setAddressState,
} from './records.ts'

/* The client's requests to our server while it works with the registry through the relay. */

const ok = { ok: true }

const addressget = takes(['id'], ({ fields, firm }) => {
  const address = firm.table(addresses).find(numberOf(fields.id))
  // An unknown address gives an empty answer here, whereas `addresssave` refuses it.
  if (!address) return {}
  const ids = Object.fromEntries(registerChain(address).map(({ part, record }) => [part, record.id]))
  // Defaults are evaluated from left to right, so `region` must stand before `city`, which falls
  // back to it. A chain of region, street and house thus sends the region's id as the city too,
  // and null for area and settlement.
  const { region = null, area = null, city = region, settlement = null, street = null, house = null } = ids
  return {
    city: {
      country_iso_code: address.country_iso_code,
      region_fias_id: region,
      area_fias_id: area,
      city_fias_id: city,
      settlement_fias_id: settlement,
    },
    street: { street_fias_id: street },
    house: { house_fias_id: house },
  }
})

const addresssave = takes(
  [
    'id',
    'actual',
    'id_city',
    'id_code_oksm',
    'id_district',
    'id_house',
    'id_locality',
    'id_street',
    'id_subject',
  ],
  ({ fields, firm }) => {
    const id = numberOf(fields.id)
    if (!firm.table(addresses).find(id)) throw refusal('Адрес не найден')
    // Counts as exact when the client says it is current and the registry's house record has an
    // id; one without the other is inexact.
    const isExact = numberOf(fields.actual) && recordOf(fields.id_house).id
    setAddressState(firm, id, isExact ? AddressState.current : AddressState.inexact)
    return ok
  },
)

const protget = takes(['id', 'labid', 'labadr'], (call) => {
  const { fields, firm } = call
  // Two separate refusals: `protocolOf` for a protocol that was not created, `demandApproved` for
  // one in the wrong status.
  const { id } = protocolOf(call)
  demandApproved(firm, id)
  const { prnum, pdate, addr, cname } = requisitesOf(firm, id)
  const requisites = {
    protocolNumber: prnum,
    protocolDate: pdate,
    objectAddress: addr,
    customerName: cname,
    laboratoryAddress: { id: numberOf(fields.labid), fullAddress: textOf(fields.labadr) },
  }
  return { res: { requisites } }
})

/**
 * `recordDraft` moves the status to sent, so repeating this request for the same protocol is
 * refused.
 */
const saveid = takes(['id', 'fgisid'], ({ fields, firm }) => {
  recordDraft(firm, numberOf(fields.id), numberOf(fields.fgisid))
  return ok
})

/**
 * Splits the registry ids into those that we know, with their requisites, and the unknown ones in
 * `nf`.
 */
const getinfobyfid = takes(['list'], ({ fields, firm }) => {
  const ids = listOf(fields.list).map(Number)
  const list = ids.flatMap((id) => {
    const protocol = protocolWith(firm, id)
    // `requisitesOf` needs our id, but the client gets back the registry id that it asked for.
    return protocol ? { ...requisitesOf(firm, protocol.id), id } : []
  })
  return { list, nf: ids.filter((id) => !protocolWith(firm, id)) }
})

/**
 * Fits both recorders because they take the registry's id. The answer is ok even if no protocol
 * has that id.
 */
const recording = (record: typeof recordPublished) =>
  takes(['id'], ({ fields, firm }) => {
    record(firm, numberOf(fields.id))
    return ok
  })

/** An approved protocol that the registry has under its number and date counts as sent. */
const impfid = takes(['list'], ({ fields, firm }) => {
  // Works for a list as well as for a map with numbered keys; an absent one counts as empty.
  const sent = Object.values(fields.list ?? []).map((entry) => recordOf(entry))
  for (const { id, prnum, pdate } of firm.table(lifts).pointingAt('pstat', Status.approved)) {
    // Number and date must both match exactly; a protocol without a match stays approved.
    const entry = sent.find((one) => one.prnum === prnum && one.pdate === pdate)
    if (entry) recordDraft(firm, id, numberOf(entry.id))
  }
  return ok
})

/**
 * The name comes from the separate `title` field, the other details from `data`.
 * `importInstrument` refuses an instrument that is already here.
 */
const importsi = takes(['id', 'alid', 'data', 'title', 'verif'], ({ fields, firm }) => {
  const { factory_number, inventory_number, dateIn } = recordOf(fields.data)
  importInstrument(firm, {
    id: numberOf(fields.id),
    equipment_name: textOf(fields.title),
    factory_number: textOf(factory_number),
    inventory_number: textOf(inventory_number),
    dateIn: textOf(dateIn),
  })
  return ok
})

/**
 * The keys are the last part of the request path, so renaming one, `waspublick` for instance,
 * changes the address that the client has to call.
 */
const actions = {
  addressget,
  addresssave,
  protget,
  saveid,
  getinfobyfid,
  waspublick: recording(recordPublished),
  wasremove: recording(recordRemoved),
  impfid,
  importsi,
}

export default defineModule({
  handlers: Object.fromEntries(
    Object.entries(actions).map(([name, handler]) => [`${protocolsPath}/fgissync/${name}`, handler]),
  ),
})
