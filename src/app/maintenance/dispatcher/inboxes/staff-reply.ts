/*
 * Shows a staff member's reply beside the request it concerns, and lets the dispatcher apply it to
 * the request or ignore it. `load` turns the reply into the request's stored values, and `ready`
 * lays the proposed changes over them, draws the facts and starts the watch for a request that has
 * changed meanwhile. Saving goes to the path for editing requests, while ignoring has a post of
 * its own. Two ids are in play throughout: `id` is the request's and `mcid` the reply's.
 */
import { html, nothing } from 'lit-html'
import { isOn } from '#lib/data/settings.ts'
import '../../../../assets/styles/pages/facts.css'
import { changeForm, closingFields, group, typeField } from '#app/desks/card/fields.ts'
import { outdatedNotice, warnWhenOutdated } from '#app/desks/card/outdated.ts'
import { contactLinks } from '#app/desks/card/people.ts'
import type { Contacts } from '#app/desks/card/reply.ts'
import { typeName } from '#app/desks/codes.ts'
import { dayAndTime, drawIn, lines } from '#app/desks/look.ts'
import { askAndSend } from '#lib/form/ask.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { post } from '#lib/server/request.ts'
import { telegramLink } from '#lib/text/contacts.ts'
import { fromDB } from '#lib/text/dates.ts'
import { icon } from '#lib/text/icon.ts'
import { liftPlace, requestTypes } from '../../place.ts'
import { isWork, outtime, stopCode } from '../fields.ts'
import { type InboxPlace, placeFacts } from './inbox.ts'

/**
 * The name `answer` occurs at two levels: `request.answer` is the note already stored on the
 * request, while the outer `answer` is the staff member's message, with its text in
 * `answer.answer`.
 */
interface StaffReply extends InboxPlace {
  request: {
    id: number
    num?: number
    date?: string
    complaint?: string
    work?: number
    typecomplaint?: number
    /** Its present note on the work done. */
    answer?: string
    outtime?: string
    stopCode?: number
    stopCode_txt?: string
  }
  answer: {
    id: number
    /** Of the staff member. */
    name?: string
    date?: string
    /** He reports the work finished. */
    fin?: number | boolean
    answer?: string
    /** When he released the passengers. */
    outTime?: string
    contact?: Contacts & { telegram?: string }
  }
}

/**
 * `reply` is undefined when `load` found no reply or no request behind it.
 */
type ReplyDialog = Dialog<{ reply?: StaffReply }>

/** The request as it is stored. */
const formValues = ({ request, answer }: StaffReply) => ({
  id: request.id,
  mcid: answer.id,
  isWork: request.work,
  typecomplaint: request.typecomplaint,
  typecomplaint_txt: typeName(requestTypes, request.typecomplaint),
  outtime: request.outtime,
  stopcode: request.stopCode || 0,
  stopcode_txt: request.stopCode ? request.stopCode_txt : '- Не указан -',
  answer: request.answer,
})

/** A finished job closes the request with the reply as its note; any other reply becomes a comment. */
const proposed = ({ request, answer }: StaffReply) => ({
  ...(answer.outTime && { outtime: answer.outTime }),
  ...(isOn(answer.fin)
    ? { isClose: 1, answer: answer.answer, enddat: answer.date, comments: request.answer }
    : { comments: answer.answer }),
})

function facts(reply: StaffReply) {
  const { request, answer } = reply
  // The links come by position, so the order of the names matters. A reply without contacts is
  // treated as one with empty contacts.
  const [phone, whatsapp, talkMe] = contactLinks(answer.contact ?? {})
  return html`<dt>Заявка</dt>
    <dd>
      <span data-request="num">${request.num ? `№${request.num}` : `ID ${request.id}`}</span>
      ${request.date ? html`от <span data-request="date">${fromDB(request.date, 'd.m.Y H:i')}</span>` : nothing}
    </dd>
    ${placeFacts(reply)}
    <dt>Содержание</dt>
    <dd data-request="complaint">${request.complaint}</dd>
    <dt>Ответил</dt>
    <dd>
      <span data-answer="name">${answer.name}</span> <span data-answer="date">${dayAndTime(answer.date)}</span>
      <div data-contact="inform">${lines(phone, whatsapp, telegramLink(answer.contact?.telegram ?? ''), talkMe)}</div>
    </dd>
    <dt>Ответ</dt>
    <dd><b data-answer="answer">${answer.answer}</b></dd>`
}

/**
 * With `mcid` as its id name the dialog goes by the reply, so the request's own id needs the
 * hidden field.
 */
const form = dialogForm<{ reply?: StaffReply }>({
  area: 'maintenance/dispatcher',
  id: 'FormCloseFromMess',
  title: 'Ответ сотрудника',
  size: 'lg',
  edit: 'maintenance/requests/edit',
  helper: liftPlace.helper,
  idName: 'mcid',
  fields: [
    field.hidden('id'),
    html`<dl class="facts inbox-facts"></dl>`,
    typeField(requestTypes),
    group('isStuck', [outtime]),
    isWork,
    ...closingFields(stopCode),
  ],
  // The proposal goes over the stored values. Say the stored note is "Ждём деталь" and the reply
  // is "Готово": if the work is finished, "Готово" becomes the note and "Ждём деталь" moves to the
  // comments; if not, the note stays and "Готово" goes to the comments. The stored release time is
  // replaced only if the reply brings one.
  ready(dialog) {
    const { reply } = dialog.record!
    if (!reply) return dialog.close()
    dialog.fill(proposed(reply))
    drawIn(dialog, 'inbox-facts', facts(reply))
    dialog.on('isClose', () => changeForm(dialog))
    warnWhenOutdated(dialog, {
      shown: reply.request,
      push: 'dispatcher_edit',
      // Reads the whole reply again by its id, because the request comes as a part of it.
      read: async () => (await read(dialog.id)).request,
    })
  },
  buttons: (dialog) =>
    html`${outdatedNotice}<button type="button" class="btn btn-white me-auto" @click=${() => ignore(dialog)}>${icon('fas fa-eye-slash')} Игнорировать</button>`,
})

const read = (id: number | string) => post<StaffReply>('maintenance/requests/mc/info', { id })

/**
 * `formValues` reads into the request, so it runs only once a request id is certain. Otherwise the
 * undefined `reply` makes `ready` close the dialog.
 */
async function load(id: number | string): Promise<object> {
  const reply = await read(id)
  return reply?.request?.id ? { ...formValues(reply), reply } : { reply: undefined }
}

export const openStaffReply = (id: number | string) => form.open(id, { loads: () => load(id) })

async function ignore(dialog: ReplyDialog): Promise<void> {
  const isDone = await askAndSend({
    icon: 'warning',
    title: 'Игнорировать сообщение?',
    yes: 'Да, игнорировать',
    danger: true,
    async send() {
      const confirming = { needsOk: true, refused: 'Сообщение осталось в списке' }
      // Takes `mcid`, since `id` in this form belongs to the request and would name the wrong
      // record.
      await post('maintenance/requests/mc/ignore', { id: dialog.text('mcid') }, confirming)
      return true
    },
  })
  // Closes only after the post has gone through; a user who changes his mind still has the reply
  // in front of him.
  if (isDone) dialog.close()
}
