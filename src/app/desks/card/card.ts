/*
 * Declares the dialog of a desk's request card and joins it to the data around it. Opening a card
 * reads the request, turns the reply into field values and, once the dialog is ready, hands the
 * reply to `ShownCard`, which draws the rest. The reply travels inside the values under `reply`,
 * because `ready` takes it from the dialog's record. The `tools` object gives the card the
 * functions for reading, reopening and sending.
 */
import { html } from 'lit-html'
import { dialogForm } from '#lib/form/dialog/dialog-form.ts'
import { post } from '#lib/server/request.ts'
import { typeName } from '../codes.ts'
import { type DeskDefinition, deskRoute, type OpenCard, requestsPath } from '../desk.ts'
import { cardFields } from './fields.ts'
import { historyOf, messengerOf } from './messenger.ts'
import { outdatedNotice } from './outdated.ts'
import { type CardReply, requestIn } from './reply.ts'
import { type CardTools, ShownCard } from './shown-card.ts'

/** The initial values of the fields; the comment field is for a new comment only. */
function formValues({ types }: DeskDefinition, reply: CardReply) {
  const { address, doing, elevator } = reply
  const request = requestIn(reply)
  // The merged request is spread first, so the entries after it replace its raw values. A
  // `mechanic` of '0' or undefined becomes 0, the option for another mechanic, while a `lift` of 0
  // becomes an empty string.
  return {
    ...request,
    reply,
    isClose: request.enddat ? 1 : request.isClose,
    address_full_txt: address?.full,
    typecomplaint_txt: typeName(types, request.typecomplaint),
    stopcode: Number(request.stopcode) ? request.stopcode : '',
    mechanic: Number(request.mechanic) || 0,
    mechanic_txt: doing?.name ?? request.mechanic_txt,
    lift: Number(request.lift) || '',
    lift_txt: elevator?.txt ?? request.lift_txt,
    comments: '',
  }
}

/** Returns the function that opens the card of a request. */
export function requestCard(desk: DeskDefinition, refreshLists: CardTools['refreshLists']): OpenCard {
  const form = dialogForm<{ reply: CardReply }>({
    area: deskRoute(desk.name),
    id: 'FormEditDispRequest',
    title: html`<span data-name="address_full_txt">Заявка</span><small class="request-caller" data-name="from"></small>`,
    size: 'xl',
    edit: requestsPath(desk, 'edit'),
    helper: desk.place.helper,
    missing: 'Заявка не найдена',
    view: () => html`<aside class="request-facts"></aside>`,
    fields: cardFields(desk),
    // `tools` is declared further down, so this callback must not run before `requestCard` has got
    // there.
    ready: (dialog) => new ShownCard(dialog, dialog.record!.reply, tools).start(),
    buttons: () => html`${outdatedNotice}<div class="request-tools"></div>`,
    cancel: 'Закрыть',
    cancelAsks: true,
    saved: { after: () => refreshLists() },
  })

  const read = (id: number | string) => post<CardReply>(requestsPath(desk, 'info'), { id })

  async function load(id: number | string): Promise<object> {
    const reply = await read(id)
    // A reply without a request id gives an empty record, so `formValues` isn't run on a request
    // that wasn't found.
    return reply?.request?.id ? formValues(desk, reply) : {}
  }

  // The list's id is kept in the hidden field `tab_name`, from which the card takes it when it
  // reopens itself.
  const open: OpenCard = (id, listId) =>
    form.open(id, { loads: () => load(id), presets: { tab_name: listId } })
  const tools: CardTools = {
    desk,
    open,
    read,
    refreshLists,
    sendToMessenger: messengerOf(desk),
    sendHistory: historyOf(desk),
  }
  return open
}
