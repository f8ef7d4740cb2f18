import { date, defineModule, entity, number, record, reference, secret, text } from '../authoring.ts'
import type { Firm } from '../engine/firm.ts'
import { fullName, shortName } from '../samples/people.ts'
import { staff } from './system/staff.ts'

export const users = entity({
  path: 'system/users',
  actions: {
    list: (reply, { fields, firm }) => (fields.startRow === undefined ? { rows: displayNames(firm) } : reply),
    info: 'bare',
    add: true,
    edit: 'formIfMultipart',
    helper: true,
  },
  engineerMay: ['read'],
  fields: {
    login: text(),
    pwd: secret(),
    fname: text(),
    name: text(),
    oname: text(),
    gender: number(),
    funct: text(),
    department: reference('system/departments'),
    chief: reference('system/users'),
    phone: text(),
    internum: text(),
    email: text(),
    whatsapp: text(),
    telegaid: text(),
    telegaurl: text(),
    talkme: text(),
    ava: text(),
    snils: text(),
    passport_k: text(),
    passport_v: text(),
    birthday: date(),
    datreg: date(),
    lastmeet: number(),
    lastip: text(),
    status: number(),
    adm: number(),
    certs: text(),
    certid: text(),
    fgisid: text(),
    starturl: text(),
    comment: text(),
    crm_settings: record(),
  },
  caption: shortName,
  entry: (user) => ({ title: fullName(user), hint: user.funct, ava: user.ava }),
  search: ['fname', 'name', 'oname', 'funct', 'phone', 'email'],
  joins: (user, firm) => ({
    fio: shortName(user),
    fiovsfunct: `${fullName(user)} ${user.funct}`,
    grp: firm.captionOf('system/departments', user.department),
  }),
  feeds: { userslist: 'system/users', deplist: 'system/departments' },
  samples: staff,
})

const departments = entity({
  path: 'system/departments',
  actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
  engineerMay: ['read'],
  fields: { name: text(), idp: reference('system/departments'), comment: text() },
  samples: [
    { name: 'Руководство' },
    { name: 'Испытательная лаборатория', idp: 1 },
    { name: 'Диспетчерская служба', idp: 1 },
    { name: 'Договорной отдел', idp: 1 },
    { name: 'Бухгалтерия', idp: 1 },
    { name: 'Служба домофонов', idp: 3 },
  ],
})

/** Selects ask for the whole staff at once, by their display names. */
const displayNames = (firm: Firm): { id: number; name: string }[] =>
  [...firm.table(users)].map((user) => ({ id: user.id, name: shortName(user) }))

export default defineModule({
  entities: [users, departments],
  session: ({ firm }) => ({
    sets: {
      usersList: Object.fromEntries(
        [...firm.table(users)].map(({ id, fname, name, oname }) => [id, { id, fname, name, oname }]),
      ),
    },
  }),
})
