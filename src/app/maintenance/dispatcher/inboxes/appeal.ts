/*
 * Shows an appeal in a dialog where the dispatcher accepts it as a new request, joins it to an
 * existing one or rejects it. `openAppeal` loads the record and `ready` hands it to `show`, which
 * draws the facts and then either the table of candidates or, for an appeal already dealt with, a
 * read-only view. Accepting submits the form with the chosen `rid`, while rejecting asks for a
 * reason and has a post of its own.
 */
import { html, nothing } from 'lit-html'
import { type Flag, isOn } from '#lib/data/settings.ts'
import '../../../../assets/styles/pages/facts.css'
import { drawIn, textButton } from '#app/desks/look.ts'
import { askAndSend } from '#lib/form/ask.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { post } from '#lib/server/request.ts'
import { chatLink } from '#lib/text/contacts.ts'
import { fromDB } from '#lib/text/dates.ts'
import { icon } from '#lib/text/icon.ts'
import { dispatcher } from '../desk.ts'
import { type InboxPlace, placeFacts } from './inbox.ts'

interface Candidate {
  id: number
  num: number
  begindat: string
  enddat?: string
  complaint: string
}

interface Appeal extends InboxPlace {
  request?: {
    id: number
    date: string
    complaint: string
    /** Of the sender. */
    name?: string
    talkMe?: string
    work?: number
    /** Of the request that it became or joined. */
    num?: number
    /**
     * The id by which the request is opened; `num` is what the user sees.
     */
    rid?: number
  }
  /** The requests that it may join. */
  open?: Candidate[]
  close?: Candidate[]
}

type AppealDialog = Dialog<{ appeal: Appeal }>

/**
 * `num` also carries the state of an appeal: missing or 0 means waiting, above 0 it is the
 * request's number, below 0 the appeal is rejected. A missing number becomes NaN, which is not
 * below 0, so it does not pass for a rejection.
 */
export const isRejected = (num: unknown) => Number(num) < 0

/**
 * Counted after trimming: "  abc " has 3 characters and is refused.
 */
const minReasonLength = 4

/**
 * After saving, the request's card opens only if the reply has both `new` and `id`.
 */
const form = dialogForm<{ appeal: Appeal }>({
  area: 'maintenance/dispatcher',
  id: 'FormAddFromRequest',
  title: 'Обращение',
  size: 'lg',
  edit: 'maintenance/requests/us/insert',
  fields: [
    html`<dl class="facts inbox-facts"></dl>`,
    field.section('RequestComplaint', { parts: [field.area('complaint', 'Содержание заявки:')] }),
    html`<div class="appeal-candidates"></div>`,
  ],
  ready(dialog) {
    const { appeal } = dialog.record!
    if (appeal.request?.id) show(dialog, appeal, appeal.request)
    else dialog.close()
  },
  buttons: (dialog) =>
    html`<button type="button" class="btn btn-danger me-auto appeal-reject" @click=${() => reject(dialog)}>${icon('fas fa-ban')} Отклонить</button>`,
  cancel: 'Закрыть',
  cancelAsks: true,
  submit: html`${icon('fas fa-check')} Принять`,
  saved: { goes: (reply) => reply.new && reply.id && dispatcher.edit(reply.id) },
})

export const openAppeal = (id: number | string) =>
  form.open(id, {
    // An empty reply becomes an empty appeal, so that `ready` can look for `request` in it and
    // close the dialog.
    loads: async () => ({ appeal: (await post('maintenance/requests/us/info', { id })) ?? {} }),
  })

/**
 * `editor.hidden` is the state that the drawing depends on: while the editor is hidden the
 * complaint stands among the facts as text, and once it is shown the text goes, so that the
 * complaint never appears twice.
 */
function show(dialog: AppealDialog, appeal: Appeal, request: NonNullable<Appeal['request']>): void {
  const editor = dialog.element.querySelector<HTMLElement>('#RequestComplaint')!
  const isWaiting = !Number(request.num)

  const draw = () =>
    drawIn(
      dialog,
      'inbox-facts',
      html`${isWaiting ? nothing : html`<dt>Состояние</dt><dd data-request="num">${outcome(request)}</dd>`}
        <dt>Поступило</dt>
        <dd data-request="date">${fromDB(request.date, 'd F Y в H:i')}</dd>
        <dt>От кого</dt>
        <dd data-from="name">${request.name} ${request.talkMe ? chatLink(request.talkMe) : nothing}</dd>
        ${placeFacts(appeal)}
        <dt>Со слов заявителя</dt>
        <dd data-request="work">${liftState(request.work)}</dd>
        ${editor.hidden ? complaint() : nothing}`,
    )

  const complaint = () =>
    html`<dt>Обращение</dt>
      <dd>
        <span data-request="complaint">${request.complaint}</span>
        ${isWaiting ? textButton(html`${icon('fas fa-pen')} Изменить`, edit) : nothing}
      </dd>`

  // The editor has to be revealed before `draw`, which reads `hidden`, and before the focus, which
  // a hidden field cannot take.
  function edit(): void {
    editor.hidden = false
    draw()
    dialog.focus('complaint')
  }

  // Must come before the first `draw`, or the complaint would be missing from the facts.
  editor.hidden = true
  // `reject` later reads this `id` back from the form. The complaint is filled in while hidden, so
  // that editing starts from the sender's words.
  dialog.fill({ id: request.id, complaint: request.complaint })
  draw()
  if (isWaiting) drawIn(dialog, 'appeal-candidates', candidates(appeal))
  else {
    // An appeal that was rejected or has a request can be neither rejected nor accepted again.
    dialog.element.querySelector('.appeal-reject')?.remove()
    dialog.makeReadOnly()
  }
}

/**
 * Rejection is tested first, because a negative `num` would otherwise be shown as the number of a
 * request.
 */
const outcome = ({ num, rid = 0 }: NonNullable<Appeal['request']>) =>
  isRejected(num)
    ? html`<b class="text-danger">Обращение отклонено</b>`
    : textButton(html`<b>Заявка №${num}</b>`, () => dispatcher.edit(rid))

const liftState = (work?: Flag) =>
  isOn(work)
    ? html`<span class="text-success">${icon('fas fa-play')} Лифт работает</span>`
    : html`<span class="text-danger">${icon('fas fa-pause')} Лифт не работает</span>`

const moment = (text?: string) => html`${fromDB(text)}<br />${fromDB(text, 'в H:i')}`

function candidates({ open, close }: Appeal) {
  // A click anywhere in the row ticks its radio button. The click made here bubbles back to the
  // row, but browsers ignore `click()` on an element whose own `click()` is still running, so it
  // does not loop.
  const tick = ({ currentTarget }: Event) =>
    currentTarget instanceof Element && currentTarget.querySelector('input')?.click()
  // The value is the request's `id`, not its number. The value 0 stands for a new request and is
  // ticked from the start, so there is a choice even if the user touches nothing.
  const row = (id: number, name: string, cells: unknown) =>
    html`<tr @click=${tick}>
      <td><input class="form-check-input" type="radio" name="rid" value=${id} aria-label=${name} ?checked=${id === 0} /></td>
      ${cells}
    </tr>`
  // Called first with the kind of list, it gives the function that draws each row; an open request
  // has no closing time, so a note takes its place.
  const joined =
    (isOpen: boolean) =>
    ({ id, num, begindat, enddat, complaint }: Candidate) =>
      row(
        id,
        `Присоединить к заявке №${num}`,
        html`<td>${num}</td><td>${moment(begindat)}</td>
        <td>${isOpen ? html`<span class="text-danger">-в работе-</span>` : moment(enddat)}</td>
        <td>${complaint}</td>`,
      )
  const asNew = 'Принять как новую заявку'
  return html`<table class="table table-sm table-hover align-middle mb-0">
    <thead><tr><th></th><th>№</th><th>Поступила</th><th>Закрыта</th><th>Содержание</th></tr></thead>
    <tbody>
      ${row(0, asNew, html`<td colspan="4"><b>${asNew}</b></td>`)}
      ${open?.map(joined(true))} ${close?.map(joined(false))}
    </tbody>
  </table>`
}

async function reject(dialog: AppealDialog): Promise<void> {
  const isDone = await askAndSend({
    title: 'Напишите причину отклонения:',
    fields: [
      html`<input class="form-control text-center" id="CancelRequest" name="comment" autocapitalize="off" autocomplete="off" aria-label="Причина" />`,
    ],
    yes: html`${icon('fas fa-trash')} Отклонить`,
    no: 'Оставить',
    danger: true,
    // A returned text is the complaint shown to the user; `undefined` lets the answer through.
    check: (answer) =>
      answer.text('comment').trim().length < minReasonLength ? 'Укажите причину отмены' : undefined,
    async send({ comment }) {
      const confirming = { needsOk: true, refused: 'Обращение не отклонено' }
      await post('maintenance/requests/us/cancel', { id: dialog.text('id'), comment }, confirming)
      return true
    },
  })
  // If the question is called off, the appeal stays open for another decision.
  if (isDone) dialog.close()
}
