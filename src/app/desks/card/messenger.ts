/*
 * Sends a request through the desk's robot and shows what was sent before. `messengerOf` chooses
 * by the desk's `sends` between a direct sending after a question and a form in which the text can
 * be edited. Both post to the same path and report through `sent`, but the direct way wants a
 * `message_id` in the answer, while the form relies on its own saving. The history is a separate
 * dialog that closes itself when it has nothing to list.
 */
import { html } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import { askAndSend } from '#lib/form/ask.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { post } from '#lib/server/request.ts'
import { icon } from '#lib/text/icon.ts'
import { type DeskDefinition, deskRoute, requestsPath } from '../desk.ts'
import { dayAndTime, drawIn } from '../look.ts'

/** A staff member, or with `group` the emergency crew. */
export interface Recipient {
  id: number | string
  name?: string
  group?: 'emergency'
}

interface Message {
  /** The request's id. */
  rid: number
  to: Recipient
  /**
   * Used by the form only; the direct way doesn't pass it on.
   */
  text: string
  /** Called once the message is known to have been sent. */
  sent(): void
}

interface SentMessages {
  count?: number
  res?: { sdate: string; send_to: string }[]
}

/** The robot sends its own text of the request. */
const directSending =
  (desk: DeskDefinition) =>
  async ({ rid, to, sent }: Message) => {
    const reply = await askAndSend({
      title: html`${icon('fab fa-telegram')} ${to.name}`,
      text: 'Отправляем заявку?',
      yes: html`${icon('fab fa-telegram')} Отправить`,
      no: html`${icon('fas fa-xmark')} Отменить`,
      // `grp` is 'emergency' for the crew and undefined for a staff member.
      send: () => post(requestsPath(desk, 'sendMess'), { rid, id: to.id, grp: to.group, mess: 'toTG' }),
    })
    // There are three outcomes: a `message_id` counts as sent, any other answer, null included,
    // brings the warning, and undefined ends without a word.
    if (reply?.message_id) sent()
    else if (reply !== undefined)
      tell('warning', 'Робот не подтвердил отправку', 'Передайте заявку другим способом')
  }

function sendingByForm(desk: DeskDefinition) {
  const form = dialogForm({
    area: deskRoute(desk.name),
    id: 'FormSendToMessenger',
    title: 'Отправить сообщение для:',
    container: 'MDWindow',
    add: requestsPath(desk, 'sendMess'),
    fields: [field.area('mess', 'Сообщение: ', { rows: 6 })],
    submit: html`${icon('fas fa-paper-plane')} Отправить`,
  })
  // The form is declared once for the desk, so the recipient, the request and the text have to be
  // given at each opening.
  return ({ rid, to, text, sent }: Message) =>
    form.open(0, {
      title: `Для: ${to.name}`,
      presets: { mess: text },
      locked: { id: to.id, to: 'tg', grp: to.group, rid },
      onSaved: sent,
    })
}

/** Returns the function that sends a request through the desk's messenger robot. */
export const messengerOf = (desk: DeskDefinition): ((message: Message) => unknown) =>
  desk.card.sends === 'directly' ? directSending(desk) : sendingByForm(desk)

/**
 * The first column is the place in the list, counted from 1, and not an id of the message.
 */
const historyTable = ({ res = [] }: SentMessages) =>
  html`<table class="table table-sm mb-0">
    <thead><tr><th>№</th><th>Отправлено</th><th>Получатель</th></tr></thead>
    <tbody>
      ${res.map(({ sdate, send_to }, place) => html`<tr><td>${place + 1}</td><td>${dayAndTime(sdate)}</td><td>${send_to}</td></tr>`)}
    </tbody>
  </table>`

/** Returns the function that shows what the robot has sent about a request. */
export function historyOf(desk: DeskDefinition): (rid: number) => unknown {
  const dialog = dialogForm<{ history: SentMessages }>({
    area: deskRoute(desk.name),
    id: 'FormSendRequest',
    title: 'Сообщения, отправленные через робота',
    container: 'MDWindow',
    view: () => html`<div class="sent-messages"></div>`,
    ready(shown) {
      const { history } = shown.record!
      // Both are needed: a count of 2 without `res` is treated as no messages.
      if (Number(history?.count) > 0 && history.res)
        return drawIn(shown, 'sent-messages', historyTable(history))
      // The empty dialog is closed before the message appears, so it doesn't stay open behind it.
      shown.close()
      tell('error', 'Сообщения не найдены', 'Возможно еще не отправляли')
    },
    submit: false,
  })
  return (id) =>
    dialog.open(id, {
      // The answer is wrapped under `history`, where `ready` looks for it. So there is a record
      // even when the answer is undefined, and the optional chaining there handles that case.
      loads: async () => ({ history: await post(requestsPath(desk, 'sendMessInfo'), { id }) }),
    })
}
