/*
 * Registers the mail servers and robots of the firm, the system settings pane, and two handlers:
 * one for the mail server test, one that offers organisations for a select. The organisations
 * themselves are registered elsewhere and only read here, through `firm.table`. The session
 * lookups carry names and robot types but no passwords or tokens.
 */
import {
  defineModule,
  entity,
  number,
  numberOf,
  Refusal,
  secret,
  selectList,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { demandName } from './names.ts'
import { organisations } from './organisations.ts'
import { systemPane } from './system-pane.ts'

const mailServers = entity({
  path: 'system/sys/smtp',
  fields: {
    name: text(),
    server: text(),
    secure: text(),
    port: number(),
    from: text(),
    login: text(),
    pwd: secret(),
    sender: text(),
    copy: text(),
    comment: text(),
  },
  actions: { list: 'byId', info: 'bare', add: true, edit: 'form' },
  // The arrow passes on the record alone. A check also receives the call as its second argument,
  // which `demandName` would otherwise take for its `field`.
  check: (record) => demandName(record),
  samples: [
    mailServer('Основной сервер', 'info', 'Лифт-Эксперт'),
    mailServer('Рассылка протоколов', 'protocols', 'Испытательная лаборатория'),
  ],
})

/**
 * Must remain a hoisted function declaration, since the samples above call it while the module
 * loads. The `from` address doubles as the `login`.
 */
function mailServer(name: string, account: string, sender: string) {
  const from = `${account}@lift-expert.example`
  return {
    name,
    server: 'smtp.lift-expert.example',
    secure: 'ssl',
    port: 465,
    from,
    login: from,
    pwd: 'secret',
    sender,
  }
}

const robots = entity({
  path: 'system/sys/robots',
  fields: { name: text(), type: text(), token: secret() },
  actions: { list: 'byId', info: 'bare', add: true, edit: 'form' },
  check: (record) => demandName(record),
  samples: [
    { name: '@LiftExpertBot', type: 'tg', token: 'secret' },
    { name: 'Лифт-Эксперт', type: 'vi', token: 'secret' },
  ],
})

/**
 * Gives an object from id to name, so an empty table gives `{}`.
 */
const namesById = (records: Iterable<{ id: number; name: string }>) =>
  Object.fromEntries([...records].map(({ id, name }) => [id, name]))

export default defineModule({
  entities: [mailServers, robots],
  settings: { system: systemPane },
  handlers: {
    'system/sys/smtp/test': takes(['id', 'email'], ({ fields, firm }) => {
      // Only a saved server can be tested: an id without a row is refused, here with status 200
      // rather than the 400 of `demandName`.
      if (!firm.table(mailServers).find(numberOf(fields.id)))
        throw new Refusal(200, { title: 'Письмо не отправлено', mess: 'Сначала сохраните сервер' })
      return { ok: true }
    }),
    'system/yaConnect': takes(['q', 'page', 'lim', 'd'], ({ fields, firm }) => {
      // Lower-casing both sides makes the match ignore case: 'ЛИФТ' finds both sample
      // organisations. An empty query matches every name, but organisations without an email are
      // still dropped, because the hint is the part of the email after '@'.
      const typed = textOf(fields.q).toLowerCase()
      const linked = [...firm.table(organisations)]
        .filter(({ name, email }) => email && name.toLowerCase().includes(typed))
        .map(({ id, name, email }) => ({ id, title: name, hint: email.split('@')[1] }))
      // The whole `fields` object goes along, since `page` and `lim` are accepted by this handler
      // but not read in it.
      return selectList(linked, fields)
    }),
  },
  // Each table is read anew on every call. `robotsList` names its fields one by one, so a field
  // added to `robots` does not reach the session by itself.
  session: ({ firm }) => {
    const orgs = namesById(firm.table(organisations))
    return {
      orgs,
      sets: {
        orgs,
        smtpList: namesById(firm.table(mailServers)),
        robotsList: Object.fromEntries(
          [...firm.table(robots)].map(({ id, name, type }) => [id, { name, type }]),
        ),
      },
    }
  },
})
