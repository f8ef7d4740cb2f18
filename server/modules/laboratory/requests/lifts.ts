import { date, entity, type Firm, number, reference, text } from '#server/authoring.ts'
import { addresses } from '../../addresses/addresses.ts'
import { counterpartiesAs } from '../../customers/counterparties.ts'
import { employees, representatives } from '../../customers/employees.ts'
import { presentStaff } from '../../staff/users.ts'
import { liftTypeFeed } from '../../value-lists.ts'
import { assessments, Status } from '../codes.ts'
import { requests } from './requests.ts'
import { sampleLifts } from './samples.ts'

/** A lift of a request. Its protocol has the same id, and is the same record once `pstat` says that it exists. */
export const lifts = entity({
  path: 'laboratory/requests/data',
  actions: { list: 'rows', edit: 'patch', delete: true, helper: true },
  paths: { delete: 'laboratory/requests/delete' },
  engineerMay: ['read', 'edit'],
  fields: {
    zid: reference('laboratory/requests'),
    pnum: number(), // its number within the request
    pstat: { ...number(), empty: Status.notCreated }, // status of the protocol
    address: reference('system/kladr'),
    front: text(), // entrance
    idnum: text(), // registration or serial number
    mtn: text(), // month of readiness: 2024-03
    plandat: date(),
    sip: reference('system/users'), // specialist
    sip2: reference('system/users'), // second specialist
    trainee: reference('system/users'),
    expr: reference('system/users'), // expert
    scid: reference('customers'), // the organisation that services it
    prorab: reference('customers/users'), // its foreman
    owner: reference('customers'),
    uowner: reference('customers/users'), // the owner's representative
    factory: reference('system/factory'),
    ltp: reference('system/lists/param'), // lift type
    gp: number(), // load capacity, kg
    speed: number(), // m/s
    stops: number(),
    ystart: number(), // year put into service
    freq: number({ codes: { 0: 'Не известно', 1: 'Отсутствует', 2: 'Есть' } }), // frequency converter
    grounding: number({ codes: { 0: 'Не указан', 1: 'TNC (4)', 2: 'TNS (5)', 3: 'TNC-S (смешанный)' } }),
    maindrive: number({ codes: { 0: 'Электрический', 1: 'Гидравлический' } }),
    door: number({ codes: { 0: 'Автоматический', 1: 'Ручной' } }),
    /** Machine room. */
    mr: number({ codes: { 0: 'Не указано', 1: 'Без МП', 2: 'Верхнее', 3: 'Нижнее', 4: 'Нижнее боковое' } }),
    has_lp: { ...number({ codes: { 1: 'Нет', 2: 'Есть' } }), empty: 1 }, // counterweight safety gear
    price: number(),
    comment: text(),
    dop1: text(), // the customer's own columns
    dop2: text(),
    dop3: text(),
    dopn: text(),
    gost: number({ codes: { 0: 'ГОСТ 53780-2010', 1: 'ГОСТ 33984.1-2016' } }), // standard family
    tdate: date(), // date of the tests
    pdate: date(), // date of approval
    prnum: text(), // protocol number, issued at approval
    has_act: number(), // 1 once the signed act is scanned
  },
  caption: ({ prnum, idnum }) => (prnum ? `Протокол № ${prnum}, лифт ${idnum}` : `Лифт ${idnum}`),
  entry: ({ address }, firm) => ({ hint: firm.captionOf(addresses.path, address) }),
  joins: ({ zid, address, prorab, uowner }, firm) => ({
    ...ofRequest(zid, firm),
    ...ofAddress(address, firm),
    ...contacts('prorab', prorab, firm),
    ...contacts('uowner', uowner, firm),
    branch: firm.table(employees).find(prorab)?.branch ?? '',
  }),
  joinedAs: {
    tp: number({ codes: assessments }),
    rcid: reference('customers'),
    raid: reference('customers/contracts'),
    reqdat: date(),
  },
  feeds: {
    sip: presentStaff,
    sip2: presentStaff,
    trainee: presentStaff,
    expr: presentStaff,
    scid: counterpartiesAs('tp_sc'),
    prorab: representatives,
    owner: counterpartiesAs('tp_ow'),
    uowner: representatives,
    ltp: liftTypeFeed,
  },
  /** A representative goes with his firm. */
  saved({ id, scid, owner }, { firm }, before) {
    const table = firm.table('laboratory/requests/data')
    if (before && before.scid !== scid) table.change(id, { prorab: 0 })
    if (before && before.owner !== owner) table.change(id, { uowner: 0 })
  },
  samples: sampleLifts,
})

function ofRequest(rid: number, firm: Firm) {
  const { tp = 0, cid = 0, aid = 0, dsing = '' } = firm.table(requests).find(rid) ?? {}
  return { rid, tp, rcid: cid, raid: aid, reqdat: dsing }
}

function ofAddress(id: number, firm: Firm) {
  const address = firm.table(addresses).find(id)
  return {
    city: address?.city_with_type ?? '',
    citydist: address?.city_district_with_type ?? '',
    qc: address?.qc_house ?? '',
    geo_lat: address?.geo_lat ?? '',
    geo_lon: address?.geo_lon ?? '',
    uni_address: address?.uni_address ?? '',
  }
}

function contacts(role: 'prorab' | 'uowner', id: number, firm: Firm) {
  const { phone = '', email = '', rname = '', oname = '' } = firm.table(employees).find(id) ?? {}
  return { [`${role}_phone`]: phone, [`${role}_email`]: email, [`${role}_io`]: `${rname} ${oname}`.trim() }
}
