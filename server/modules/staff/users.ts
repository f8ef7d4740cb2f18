import {
  date,
  entity,
  type Feed,
  type Firm,
  number,
  record,
  reference,
  secret,
  text,
} from '../../authoring.ts'
import { fullName, shortName } from '../../samples/people.ts'
import { sampleStaff } from './samples.ts'

const dismissed = 9

export const presentStaff: Feed = { of: 'system/users', where: ({ status }) => status !== dismissed }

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
    fname: text(), // surname
    name: text(),
    oname: text(), // patronymic
    gender: number(), // 1 male, 2 female
    funct: text(), // position
    department: reference('system/departments'),
    chief: reference('system/users'),
    phone: text(),
    internum: text(), // internal telephone number
    email: text(),
    whatsapp: text(),
    telegaid: text(), // Telegram user id
    telegaurl: text(), // Telegram user name
    talkme: text(), // Talk-Me account
    ava: text(), // file name of the photo
    snils: text(), // insurance number
    passport_k: text(), // code of the unit that issued the passport
    passport_v: text(), // its name
    birthday: date(),
    datreg: date(), // registered on
    lastmeet: number(), // seconds since the last activity
    lastip: text(),
    status: number(), // 0 working, 9 dismissed, 20 on leave
    adm: number(), // 1 for an administrator
    certs: text(), // serial number of the bound certificate
    certid: text(), // set while a certificate is bound
    fgisid: text(), // id in the accreditation registry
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
  samples: sampleStaff,
})

/** Selects ask for the whole staff at once, by their display names. */
const displayNames = (firm: Firm): { id: number; name: string }[] =>
  [...firm.table(users)].map((user) => ({ id: user.id, name: shortName(user) }))
