/*
 * Declares the records of the lift desk: served addresses, their lifts, emergency crews and stop
 * codes. A lift points at a served address, which points at the address directory, and the shown
 * house columns come along that path. Two facts are derived and not stored: the state of a lift
 * comes from its open requests, and whether a house is served comes from its lifts.
 */
import {
  date,
  entity,
  type Firm,
  number,
  numberOf,
  Refusal,
  reference,
  references,
  text,
} from '#server/authoring.ts'
import { isOffered } from './bindings.ts'
import {
  careFields,
  houseColumns,
  servedAddressFields,
  servedAddressLook,
  staff,
  unitColumns,
  unitJoinedAs,
} from './houses.ts'
import { sampleCrews, sampleLiftAddresses, sampleLifts, sampleStopCodes } from './samples.ts'
import { addressCard } from './saving.ts'

const LiftState = { hasRequest: 0, standing: 1, running: 9 }

/**
 * A request is open while its enddat is empty. Two open requests that both have work give 0; if
 * one of them lacks it, the lift counts as standing and the result is 1.
 */
function stateOf(firm: Firm, lift: number): number {
  const open = firm
    .table('maintenance/requests')
    .pointingAt('lift', lift)
    .filter(({ enddat }) => !enddat)
  // This must come before the next check: every() is true for an empty list, so a lift without
  // open requests would get 0 instead of 9.
  if (!open.length) return LiftState.running
  return open.every(({ work }) => work) ? LiftState.hasRequest : LiftState.standing
}

/** A house without any lifts yet counts as served. */
function isServed(firm: Firm, address: number): boolean {
  const lifts = firm.table('maintenance/elevators').pointingAt('address_id', address)
  // Lifts with actual 0 and 1 keep the house served; it drops out once it has lifts and all of
  // them have 0.
  return !lifts.length || lifts.some(({ actual }) => actual)
}

const roles = ['chief', 'foreman', 'mechanic', 'mechanic2'] as const

export const liftAddresses = entity({
  path: 'maintenance/address',
  actions: { list: 'rows', info: addressCard },
  fields: {
    ...servedAddressFields('maintenance'),
    floors: number(),
    chief: staff(),
    mechanic2: staff(),
    emergency: reference('maintenance/emergency'),
  },
  ...servedAddressLook,
  scopes: { onlyActual: ({ id }, only, { firm }) => !only || isServed(firm, id) },
  // Replaces the joins that came with servedAddressLook, so the house columns have to be spread
  // here again. Each role adds the status of its user, such as chief_st, or null when no user is
  // found.
  joins: (house, firm) => ({
    ...houseColumns(firm, house.address),
    ...Object.fromEntries(
      roles.map((role) => [`${role}_st`, firm.table('system/users').find(house[role])?.status ?? null]),
    ),
  }),
  samples: sampleLiftAddresses,
})

export const servedLifts = entity({
  path: 'maintenance/elevators',
  actions: {
    list: 'rows',
    // The card shows the short address as address_txt and moves the full one to address_txt_full.
    // Both are read from the incoming lift, so the full text survives the overwriting.
    info: (lift) => ({ ...lift, address_txt: lift.short_address, address_txt_full: lift.address_txt }),
    edit: 'patch',
  },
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
    since: date(), // served from this day
    until: date(), // and no longer from this one
    controlsystem: reference('maintenance/params/data'),
    motortype: reference('maintenance/params/data'),
    geartype: reference('maintenance/params/data'),
    electricmotor: reference('maintenance/params/data'),
    cabsuspension: reference('maintenance/params/suspensions'),
    typecwsuspens: reference('maintenance/params/suspensions'),
    manufacturer: reference('system/factory'),
  },
  alsoTakes: ['cid', 'aid', 'to'],
  scopes: {
    address: ({ address_id }, address) => !address || address_id === numberOf(address),
    onlyActual: ({ actual }, only) => !only || actual > 0,
    // The binding to a contract lists the same lifts.
    action: (lift, action, { firm, fields }) => !action || isOffered(firm, lift, fields),
  },
  search: ['address', 'regnum', 'nfactory', 'mechanic', 'client', 'comment'],
  joins: (lift, firm) => ({
    ...unitColumns(firm, 'maintenance/address', lift),
    stat: stateOf(firm, lift.id),
  }),
  joinedAs: unitJoinedAs,
  // Entrance 2 with the letter "а" and a capacity of 400 begins with "2а)" and ends with "(400
  // кг)".
  caption: ({ front, front_l, lifttype, capacity }, firm) =>
    `${front}${front_l}) ${firm.captionOf('system/lists/param', lifttype)} (${capacity} кг)`,
  entry: ({ regnum }) => ({ hint: `Рег. № ${regnum}` }),
  samples: sampleLifts,
})

export const crews = entity({
  path: 'maintenance/emergency',
  actions: {
    list: 'rows',
    // The ids of the mechanics become an object from id to caption. Wrapping and flattening
    // accepts a single id as well as a list. Number-like keys are enumerated in ascending order,
    // so the order of the list is not kept.
    info: (crew, { firm }) => ({
      ...crew,
      mechanics: Object.fromEntries(
        [crew.mechanics].flat().map((id) => [id, firm.captionOf('system/users', Number(id))]),
      ),
    }),
    add: true,
    edit: 'form',
    delete: true,
  },
  paths: { delete: 'remove' },
  fields: {
    sname: text(),
    chief: staff(),
    foreman: staff(),
    mechanics: references('system/users'),
    telegram: text(), // id of its group
    comments: text(),
  },
  caption: ({ sname }) => sname,
  check({ sname }) {
    if (!sname.trim()) throw new Refusal(400, { mess: 'Укажите наименование', field: 'sname' })
  },
  // Whether the form sent an id decides the word in the reply; the saved crew itself is not
  // consulted.
  savedReply: (_crew, { fields }) => ({ action: fields.id ? 'update' : 'add' }),
  samples: sampleCrews,
})

export const stopCodes = entity({
  path: 'maintenance/params/stopCodes',
  actions: { list: 'rows' },
  fields: { status: number(), fcode: text(), scode: text(), stitle: text() },
  // The codes are text, so the leading zero stays: "2" and "01" give "2.01" before the title.
  caption: ({ fcode, scode, stitle }) => `${fcode}.${scode} ${stitle}`,
  samples: sampleStopCodes,
})
