/*
 * Declares the two kinds of record of the intercom desk: served addresses and the intercoms
 * installed there. An intercom names its served address in address_id, and its joined columns go
 * through that record to the address directory. Both kinds use one status field, so the codes mean
 * the same for a house and for an intercom.
 */
import { entity, number, numberOf, reference, text } from '#server/authoring.ts'
import { careFields, servedAddressFields, servedAddressLook, unitColumns, unitJoinedAs } from './houses.ts'
import { sampleIntercomAddresses, sampleIntercoms } from './samples.ts'
import { addressCard } from './saving.ts'

const status = number({ codes: { 0: 'Обслуживаем', 1: 'Снят' } })

export const intercomAddresses = entity({
  path: 'intercom/address',
  actions: { list: 'rows', info: addressCard },
  fields: { ...servedAddressFields('intercom'), status },
  ...servedAddressLook,
  samples: sampleIntercomAddresses,
})

export const intercoms = entity({
  path: 'intercom/intercom',
  actions: { list: 'rows', edit: 'patch' },
  fields: {
    address_id: reference('intercom/address'),
    front: number(), // entrance
    flatStart: text(),
    flatEnd: text(),
    tp: text(), // kind of lock
    ...careFields,
    mc: reference('system/sys/orgs'),
    status,
  },
  // Entrance 2 with flats 37 to 72 reads "2 (кв. 37–72)".
  caption: ({ front, flatStart, flatEnd }) => `${front} (кв. ${flatStart}–${flatEnd})`,
  scopes: { address: ({ address_id }, address) => !address || address_id === numberOf(address) },
  search: ['address', 'mechanic', 'client', 'comment'],
  joins: (intercom, firm) => unitColumns(firm, 'intercom/address', intercom),
  joinedAs: unitJoinedAs,
  samples: sampleIntercoms,
})
