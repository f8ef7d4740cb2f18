/*
 * Keeps the messages that users send about the product and lets the back office answer for their
 * status. `sendFeedback` adds a message with the sender's contacts, and the entity lists and edits
 * them. Both ways end in `pushBadges`, so the counter of new messages follows the table.
 */
import { entity, number, takes, text, textOf } from '#server/authoring.ts'
import { fullName, person, phone } from '#server/samples/people.ts'
import { users } from '../staff/users.ts'
import { pushBadges } from './site-users.ts'

const samples: [status: number, html: string][] = [
  [4, '<p>Спасибо за импорт лифтов из таблицы, экономит полдня.</p>'],
  [3, '<p>Можно ли вернуть прежний цвет меню?</p>'],
  [2, '<p>Не хватает <b>выгрузки графика поверок</b> в календарь.</p><p>Сейчас переносим даты вручную.</p>'],
  [1, '<p>Хотелось бы видеть в заявке:</p><ul><li>код домофона,</li><li>телефон консьержа.</li></ul>'],
  [0, '<p>На телефоне неудобно прикладывать несколько фотографий сразу.</p>'],
  [0, '<p>Добавьте, пожалуйста, напоминание об <i>окончании договора</i> за месяц.</p>'],
]

export const feedback = entity({
  path: 'LicenseView/feedback',
  actions: { list: 'rows', info: 'bare', edit: 'patch' },
  fields: {
    status: number(),
    name: text(),
    html: text(),
    phone: text(),
    email: text(),
    domain: text(),
    uid: number(),
    comment: text(),
  },
  // An edit can change the status, and with it the number of new messages.
  saved: (_message, call) => pushBadges(call),
  samples: {
    count: samples.length,
    // Ids start at 1, so id 1 takes the first sample; `count` keeps the ids within the list.
    make(random, id) {
      const [status, html] = samples[id - 1] ?? []
      const domain = `lift${random.whole(10, 99)}.example`
      const sender = { name: fullName(person(random)), phone: phone(random), email: `office@${domain}` }
      return { status, html, domain, uid: random.whole(1, 40), ...sender }
    },
  },
})

/** The stand-in plays both parts: the firm's server and that of the product's maker. */
export const sendFeedback = takes(['name', 'text'], (call) => {
  const { fields, firm, uid, origin } = call
  // Contacts come from the user's own record, not from the form, which sends just a name and a
  // text.
  const { phone, email } = firm.table(users).find(uid) ?? {}
  const domain = new URL(origin).hostname
  firm
    .table(feedback)
    .add({ name: textOf(fields.name), html: textOf(fields.text), phone, email, domain, uid })
  // The badge is counted from the table, so this must follow `add`. A message without a status
  // counts as new.
  pushBadges(call)
  return { ok: true, title: 'Спасибо, мы прочитаем' }
})
