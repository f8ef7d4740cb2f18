import { date, entity, number, reference, references, text } from '../../../authoring.ts'
import { careFields, servedAddressFields, servedAddressLook, staff } from './houses.ts'
import { sampleCrews, sampleLiftAddresses, sampleLifts, sampleStopCodes } from './samples.ts'

export const liftAddresses = entity({
  path: 'maintenance/address',
  actions: {},
  fields: {
    ...servedAddressFields('maintenance'),
    floors: number(),
    chief: staff(),
    mechanic2: staff(),
    emergency: reference('maintenance/emergency'),
  },
  ...servedAddressLook,
  samples: sampleLiftAddresses,
})

export const servedLifts = entity({
  path: 'maintenance/elevators',
  actions: {},
  fields: {
    actual: number(), // 0 when it is no longer served
    address_id: reference('maintenance/address'),
    front: number(), // entrance
    front_l: text(), // its letter
    regnum: text(),
    nfactory: text(),
    storeys: number(),
    stops: number(),
    capacity: number(), // kilograms
    lifttype: reference('system/lists/param'),
    speed: number(),
    examindate: date(),
    ...careFields,
    mc: reference('system/sys/orgs'),
    arch1: text(), // paper file: shelf
    arch2: text(), // and number
  },
  caption: ({ front, front_l, lifttype, capacity }, firm) =>
    `${front}${front_l}) ${firm.captionOf('system/lists/param', lifttype)} (${capacity} кг)`,
  entry: ({ regnum }) => ({ hint: `Рег. № ${regnum}` }),
  samples: sampleLifts,
})

export const crews = entity({
  path: 'maintenance/emergency',
  actions: {},
  fields: {
    sname: text(),
    chief: staff(),
    foreman: staff(),
    mechanics: references('system/users'),
    telegram: text(), // id of its group
    comments: text(),
  },
  caption: ({ sname }) => sname,
  samples: sampleCrews,
})

export const stopCodes = entity({
  path: 'maintenance/params/stopCodes',
  actions: {},
  fields: { status: number(), fcode: text(), scode: text(), stitle: text() },
  caption: ({ fcode, scode, stitle }) => `${fcode}.${scode} ${stitle}`,
  samples: sampleStopCodes,
})
