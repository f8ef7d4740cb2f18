/*
 * Applies the outcome of registry work to our own tables. The registry id lives on the protocol
 * and the status on its lift, so drafting and removing have to change both. A protocol goes from
 * approved to sent to published, and removal brings it back to approved. `recordDraft` takes our
 * id, whereas `recordPublished` and `recordRemoved` take the registry's and find the protocol
 * through `protocolWith`.
 */
import { entity, type Firm, number } from '#server/authoring.ts'
import { Status } from '../codes.ts'
import { instruments } from '../instruments/instruments.ts'
import { protocols, refusal } from '../protocols/protocols.ts'
import { lifts } from '../requests/lifts.ts'
import type { RegistryInstrument } from './federal.ts'

/* What our server records of the work with the registry, whichever way it was done. */

export const AddressState = { missing: 0, inexact: 1, outdated: 2, current: 5 } as const

/** Under the ids of the addresses that were looked up in the registry. */
export const addressStates = entity({
  path: 'laboratory/fgis/addresses',
  actions: {},
  fields: { state: number() },
})

/**
 * Keyed by the remainder of the address id divided by 11: address 18 leaves 7 and is outdated,
 * address 5 has no entry and is current.
 */
const sampleStates: Record<number, number> = {
  0: AddressState.missing,
  7: AddressState.outdated,
  9: AddressState.inexact,
}

/**
 * A stored state wins even when it is `missing`, because `??` lets 0 through.
 */
export const addressState = (firm: Firm, address: number): number =>
  firm.table(addressStates).find(address)?.state ?? sampleStates[address % 11] ?? AddressState.current

export const setAddressState = (firm: Firm, address: number, state: number) =>
  void firm.table(addressStates).set(address, { state })

/**
 * Refuses an unknown lift too.
 */
export function demandApproved(firm: Firm, id: number): void {
  if (firm.table(lifts).find(id)?.pstat !== Status.approved)
    throw refusal('Протокол не утвержден или уже отправлен')
}

/**
 * The check comes first, so a refusal leaves both tables untouched.
 */
export function recordDraft(firm: Firm, id: number, fgisid: number): void {
  demandApproved(firm, id)
  firm.table(protocols).change(id, { fgisid })
  firm.table(lifts).change(id, { pstat: Status.sent })
}

/**
 * 0 stands for "no registry id" and may be shared by many protocols, so it must not be looked up.
 */
export const protocolWith = (firm: Firm, fgisid: number) =>
  fgisid ? firm.table(protocols).pointingAt('fgisid', fgisid)[0] : undefined

/**
 * A registry id that none of our protocols has is passed over without a refusal.
 */
export function recordPublished(firm: Firm, fgisid: number): void {
  const protocol = protocolWith(firm, fgisid)
  if (protocol) firm.table(lifts).change(protocol.id, { pstat: Status.published })
}

/** The protocol waits to be sent again. */
export function recordRemoved(firm: Firm, fgisid: number): void {
  const protocol = protocolWith(firm, fgisid)
  if (!protocol) return
  firm.table(protocols).change(protocol.id, { fgisid: 0 })
  firm.table(lifts).change(protocol.id, { pstat: Status.approved })
}

export function importInstrument(firm: Firm, record: RegistryInstrument): void {
  const { id, equipment_name: title, factory_number: znum, inventory_number: invn, dateIn } = record
  const table = firm.table(instruments)
  // Registry ids are compared as text, the way they are stored. An empty inventory number is
  // skipped, or two instruments without one would count as the same.
  if ([...table].some((one) => one.fgisid === String(id) || (invn && one.invn === invn)))
    throw refusal('Это СИ уже есть в системе')
  table.add({ title, znum, invn, dbuy: dateIn, commissioning: dateIn, fgisid: String(id) })
}
