/*
 * Declares three kinds of records for the firm's system settings, namely its legal entities, mail
 * servers and messenger robots, each with sample rows, and registers them as one module. When a
 * session is built, the module reads the three tables and returns lookups keyed by record id,
 * leaving the mail passwords and robot tokens out.
 */
import { defineModule, entity, number, reference, secret, text } from '../authoring.ts'

/** The firm's own legal entities. */
const organisations = entity({
  path: 'system/sys/orgs',
  fields: {
    name: text(),
    idc: reference('customers'),
    inn: text(),
    ogrn: text(),
    phone: text(),
    email: text(),
    site: text(),
    ceo: reference('system/users'),
    buh: reference('system/users'),
    comments: text(),
  },
  actions: { list: 'byId', info: 'bare', add: true, edit: 'form' },
  samples: [
    {
      name: 'ООО «Лифт-Эксперт»',
      inn: '7701234560',
      ogrn: '1107746123451',
      phone: '74951234567',
      email: 'info@lift-expert.example',
      ceo: 1,
      buh: 5,
    },
    {
      name: 'АО «Лифтсервис»',
      inn: '5009876546',
      ogrn: '1125009004328',
      phone: '74957654321',
      email: 'info@lift-service.example',
      ceo: 1,
      buh: 5,
    },
  ],
})

/**
 * The samples can call `mailServer` above its definition because function declarations are
 * hoisted; as a `const` arrow it would fail when the module loads.
 */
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
  samples: [
    mailServer('Основной сервер', 'info', 'Лифт-Эксперт'),
    mailServer('Рассылка протоколов', 'protocols', 'Испытательная лаборатория'),
  ],
})

/**
 * One account name fills two fields: 'info' becomes the `from` address and, unchanged, the
 * `login`. `copy` and `comment` are left unset in the rows it makes.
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
  samples: [
    { name: '@LiftExpertBot', type: 'tg', token: 'secret' },
    { name: 'Лифт-Эксперт', type: 'vi', token: 'secret' },
  ],
})

/**
 * Rows 1 and 2 become `{1: name, 2: name}`. The spread is needed because the argument is only
 * promised to be iterable, not to have `map`; if an id came twice, the later row would win.
 */
const namesById = (records: Iterable<{ id: number; name: string }>) =>
  Object.fromEntries([...records].map(({ id, name }) => [id, name]))

export default defineModule({
  entities: [organisations, mailServers, robots],
  settings: {
    system: {
      shared: 'system',
      values: {
        personal: { title: 'Korvim', h1: 'KOR', h2: 'VIM', h3: 'Лифты' },
        SystemCity: 'г. Москва',
        DASHBOARD_MESSAGE: '',
        ya_content: { domain: 'lift-expert.example' },
      },
    },
  },
  // `orgs` is computed once and returned in two places. Robots are picked field by field so that
  // `token` stays out of the session.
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
