/*
 * Keeps a record of the messages about requests: `sendMessage` adds a row with the recipient's
 * caption, and `messagesAbout` finds the rows of one request.
 */
import {
  date,
  entity,
  type Firm,
  now,
  number,
  numberOf,
  Refusal,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import type { Desk } from './desk.ts'

/** What the messenger robot has sent about the requests of both desks. */
export const sentMessages = entity({
  path: 'desks/messages',
  actions: {},
  fields: { desk: text(), rid: number(), sdate: date(), send_to: text() },
})

/**
 * Both desks write to one table and number their requests separately, so the request id alone
 * could bring up the other desk's messages.
 */
export const messagesAbout = (desk: Desk, firm: Firm, rid: number) =>
  firm
    .table(sentMessages)
    .pointingAt('rid', rid)
    .filter((message) => message.desk === desk.name)

export const sendMessage = (desk: Desk) =>
  takes(['rid', 'id', 'grp', 'to', 'mess'], ({ fields, firm }) => {
    const recipients = textOf(fields.grp) ? 'maintenance/emergency' : 'system/users'
    const send_to = firm.captionOf(recipients, numberOf(fields.id))
    // Refused before the row is added, so an unknown recipient leaves no trace.
    if (!send_to) throw new Refusal(200, { title: 'Не отправлено', mess: 'Получатель не найден' })
    const sent = firm
      .table(sentMessages)
      .add({ desk: desk.name, rid: numberOf(fields.rid), sdate: now(), send_to })
    return { ok: true, message_id: sent.id, title: 'Отправлено' }
  })
