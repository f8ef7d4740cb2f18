import {
  date,
  entity,
  type Feed,
  type Firm,
  keepCropped,
  number,
  Refusal,
  type Row,
  record,
  reference,
  type Sent,
  secret,
  text,
  today,
} from '#server/authoring.ts'
import { fullName, shortName } from '#server/samples/people.ts'
import { sampleStaff } from './samples.ts'

export const dismissed = 9
const onLeave = 20

export const presentStaff: Feed = { of: 'system/users', where: ({ status }) => status !== dismissed }

export const users = entity({
  path: 'system/users',
  actions: {
    list: (reply, { fields, firm }) => (fields.startRow === undefined ? { rows: displayNames(firm) } : reply),
    info: card,
    add: true,
    edit: 'formIfMultipart',
    helper: true,
  },
  alsoTakes: ['fullname', 'slim'],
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
  initially: () => ({ datreg: today() }),
  check({ id, fname, login, pwd, chief }, { firm }) {
    if (!fname) throw new Refusal(400, { mess: 'Укажите фамилию', field: 'fname' })
    if (!login) throw new Refusal(400, { mess: 'Укажите логин', field: 'login' })
    if (!pwd) throw new Refusal(400, { mess: 'Укажите пароль', field: 'pwd' })
    if (id && chief === id) throw new Refusal(400, { mess: 'Нельзя подчиняться самому себе', field: 'chief' })
    if ([...firm.table('system/users')].some((other) => other.login === login && other.id !== id))
      throw new Refusal(400, { mess: 'Такой логин уже занят', field: 'login' })
  },
  saved({ id }, { fields, firm }) {
    const ava = keepCropped(firm, fields.slim)
    if (ava) firm.table('system/users').change(id, { ava })
  },
  samples: sampleStaff,
})

/** The card has the last visit as a date, and a code of its own for leave. */
function card({ pwd: _pwd, lastmeet, status, ...user }: Row) {
  const visit = new Date(Date.now() - Number(lastmeet) * 1000).toLocaleString('sv-SE')
  return { ...user, lastmeet: lastmeet ? visit : '', status: status === onLeave ? 1 : status }
}

export function userWith(firm: Firm, id: Sent | number | undefined) {
  const user = firm.table(users).find(Number(id))
  if (!user) throw new Refusal(404, { title: 'Сотрудник не найден' })
  return user
}

/** Selects ask for the whole staff at once, by their display names. */
const displayNames = (firm: Firm): { id: number; name: string }[] =>
  [...firm.table(users)].map((user) => ({ id: user.id, name: shortName(user) }))
