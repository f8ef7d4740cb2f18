import { entity, number, reference, text } from '../../../authoring.ts'
import { careFields, servedAddressFields, servedAddressLook } from './houses.ts'
import { sampleIntercomAddresses, sampleIntercoms } from './samples.ts'

const status = number({ codes: { 0: 'Обслуживаем', 1: 'Снят' } })

export const intercomAddresses = entity({
  path: 'intercom/address',
  actions: {},
  fields: { ...servedAddressFields('intercom'), status },
  ...servedAddressLook,
  samples: sampleIntercomAddresses,
})

export const intercoms = entity({
  path: 'intercom/intercom',
  actions: {},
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
  caption: ({ front, flatStart, flatEnd }) => `${front} (кв. ${flatStart}–${flatEnd})`,
  samples: sampleIntercoms,
})
