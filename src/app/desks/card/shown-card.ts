/*
 * Runs an open card: it draws the facts and buttons around the fields and carries out copying,
 * writing and returning. The constructor fixes what the reply says about the request, and `start`
 * then fills the dialog and makes it either read-only or live. Later actions change `#wasSent` or
 * `#copied` and call `#draw`, which builds both areas anew from the reply and this state. Copying
 * and sending share one text, which takes the complaint from the form.
 */
import { html, nothing } from 'lit-html'
import { isOn } from '#lib/data/settings.ts'
import { copyText } from '#lib/device/clipboard.ts'
import { blockUI } from '#lib/dialog/overlay.ts'
import { confirmed, tell } from '#lib/dialog/question.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { send } from '#lib/server/request.ts'
import { isAdministrator } from '#lib/session/session.ts'
import { icon } from '#lib/text/icon.ts'
import { sanitised } from '#lib/text/sanitised.ts'
import { Caller } from '../codes.ts'
import {
  accessKey,
  type DeskCard,
  type DeskDefinition,
  deskRoute,
  type OpenCard,
  requestsPath,
} from '../desk.ts'
import { drawIn } from '../look.ts'
import { chosenLabel } from '../place/fields.ts'
import { followExecutor } from './executor.ts'
import { authors, callerLine, callerText, numberBlock, officeBlock, placeBlock } from './facts.ts'
import { changeForm } from './fields.ts'
import type { messengerOf, Recipient } from './messenger.ts'
import { warnWhenOutdated } from './outdated.ts'
import { type PersonActions, staffBlock } from './people.ts'
import { type CardReply, officeOf, requestIn } from './reply.ts'
import { requestText } from './rules.ts'

/**
 * One set serves all cards of a desk, so nothing in it may belong to a single card.
 */
export interface CardTools {
  desk: DeskDefinition
  open: OpenCard
  read(id: number | string): Promise<CardReply>
  refreshLists(): void
  sendToMessenger: ReturnType<typeof messengerOf>
  sendHistory(rid: number): unknown
}

type Copier = 'toClipboard' | 'linkToClipboard'

const copyFeedbackTime = 3000

/** The open card of a request: the facts around its fields, and the actions there. */
export class ShownCard {
  readonly #dialog: Dialog<object>
  readonly #reply: CardReply
  readonly #tools: CardTools
  readonly #actions: PersonActions
  /**
   * Taken from the stored end time when the card opens. Ticking the closing box later doesn't make
   * the card read-only.
   */
  readonly #isClosed: boolean
  /**
   * The outcome of the last copying by button: true shows a check, false a cross, and undefined
   * the usual icon.
   */
  readonly #copied: Partial<Record<Copier, boolean>> = {}
  /**
   * Starts with the request's own mark and becomes true after a sending from this card, so the
   * robot's button appears without another reading.
   */
  #wasSent: boolean

  constructor(dialog: Dialog<object>, reply: CardReply, tools: CardTools) {
    this.#dialog = dialog
    this.#reply = reply
    this.#tools = tools
    this.#isClosed = Boolean(reply.request.enddat)
    this.#wasSent = isOn(reply.request.SendToTelegram)
    // An undefined `setMec` removes the assigning buttons and turns the substitute's name into
    // plain text.
    this.#actions = {
      write: (to) => this.#write(to),
      writeAccess: accessKey(tools.desk, 'sendMess'),
      setMec: this.#isClosed ? undefined : ({ id, name }) => dialog.pick('mechanic', id, name),
    }
  }

  start(): void {
    const [dialog, reply] = [this.#dialog, this.#reply]
    drawIn(dialog, 'request-caller', callerLine(reply))
    // The stored comments go into the hint, since the field itself starts empty for a new one.
    drawIn(dialog, 'oldComment', reply.request.comments ?? '')
    // The part is hidden if the dispatch office itself called and shown otherwise; a form without
    // it is passed over.
    dialog.element
      .querySelector('#rids')
      ?.toggleAttribute('hidden', Number(reply.filed?.type) === Caller.dispatchOffice)
    followExecutor(dialog, this.#tools.desk.place.helper, reply, this.#actions)
    this.#draw()
    // A closed card gets neither the handling of times nor the warning about changes by others.
    if (this.#isClosed) dialog.makeReadOnly()
    else this.#followChanges()
  }

  #followChanges(): void {
    const dialog = this.#dialog
    // Run once before any change, so a request that arrives with a ticked box but no time gets the
    // current one at once.
    changeForm(dialog)
    dialog.on(['isOut', 'isClose'], () => changeForm(dialog))
    const { desk, read } = this.#tools
    // The form was filled from the same merge of reply and request, so both sides of the
    // comparison go through `requestIn`. Otherwise an address, lift or mechanic that the reply
    // holds beside the request could look like somebody's change.
    warnWhenOutdated(dialog, {
      shown: requestIn(this.#reply),
      push: desk.lists.pushes.edit,
      read: async () => requestIn(await read(dialog.id)),
    })
  }

  /**
   * This field is set before the constructor's body runs, when `#tools` is still empty. That works
   * because the arrow function reads `#tools` only when called.
   */
  #has = (extra: DeskCard['extras'][number]) => this.#tools.desk.card.extras.includes(extra)

  #draw(): void {
    const reply = this.#reply
    // Three things must agree: the desk offers returning, the card was closed when it opened, and
    // the user is an administrator.
    const mayReturn = this.#has('return') && this.#isClosed && isAdministrator()
    drawIn(
      this.#dialog,
      'request-facts',
      html`<section>${numberBlock(reply)}${this.#has('history') && this.#wasSent ? this.#robotMark() : nothing}</section>
        <section>${placeBlock(reply, this.#tools.desk.name)}</section>
        ${officeBlock(reply)}
        <section class="UsersInfo">${staffBlock(reply, this.#actions)}</section>
        <section class="whoadd">${authors(reply, this.#has('closed by'))}</section>`,
    )
    // `copyEnd` is added to the copied text alone; the text for the messenger goes without it.
    drawIn(
      this.#dialog,
      'request-tools',
      html`${this.#copyButton('toClipboard', 'Копировать', 'fas fa-copy', () => this.#text() + (this.#tools.desk.card.copyEnd ?? ''))}
        ${this.#has('link') ? this.#copyButton('linkToClipboard', 'Ссылка', 'fas fa-link', () => this.#link()) : nothing}
        ${mayReturn ? this.#returnButton() : nothing}`,
    )
  }

  #returnButton() {
    return html`<button type="button" class="btn btn-warning returnBtn" @click=${() => this.#returnRequest()}>
      ${icon('fas fa-rotate-left')} Вернуть в работу
    </button>`
  }

  #robotMark() {
    const open = () => this.#tools.sendHistory(this.#dialog.id)
    const name = 'Сообщения, отправленные через робота'
    return html`<button type="button" class="btn btn-icon SendToTelegram" title=${name} aria-label=${name} @click=${open}>
      ${icon('fas fa-robot text-primary')}
    </button>`
  }

  #copyButton(name: Copier, label: string, usualIcon: string, text: () => string) {
    // Called without an argument it clears the outcome, which brings the usual icon back.
    const show = (outcome?: boolean) => {
      this.#copied[name] = outcome
      this.#draw()
    }
    const copy = async () => {
      // The text is made at the click and not at the drawing, so it holds the complaint as it is
      // typed by then.
      show(await copyText(text()))
      this.#dialog.visit.after(copyFeedbackTime, () => show())
    }
    const outcome = this.#copied[name]
    // Undefined gives the cross here as well, but the template tests for it and takes the usual
    // icon instead.
    const sign = outcome ? 'fas fa-check text-success' : 'fas fa-xmark text-danger'
    return html`<button type="button" class="btn btn-white ${name}" @click=${copy}>${icon(outcome === undefined ? usualIcon : sign)} ${label}</button>`
  }

  #text(): string {
    const [dialog, reply] = [this.#dialog, this.#reply]
    const { request, address } = reply
    // `requestText` leaves out a lift or caller line only if the value is undefined, so just one
    // set of keys is passed. A desk that names lifts gets no flat, code or caller, and the others
    // get no lift line.
    const namesLift = this.#tools.desk.card.textNames === 'lift'
    return requestText({
      id: request.id,
      num: request.num,
      address: address?.short,
      office: officeOf(reply)?.address,
      complaint: dialog.text('complaint'),
      ...(namesLift
        ? { lift: chosenLabel(dialog, 'lift') }
        : { flat: address?.flat, cod: request.cod, caller: callerText(reply) }),
    })
  }

  /**
   * Resolved against the current address, the link keeps the page's path and query and replaces
   * the hash alone; for the request 15 it ends in `?id=15`.
   */
  #link = () => new URL(`#/${deskRoute(this.#tools.desk.name)}?id=${this.#dialog.id}`, location.href).href

  #write(to: Recipient): unknown {
    const dialog = this.#dialog
    // Passed on as a callback and not run here, because the sending may still be cancelled or
    // fail.
    const sent = () => {
      // A message sent for an open request also ticks it as taken into work, unless it is ticked
      // already. A closed card is left as it is.
      if (!this.#isClosed && !dialog.isTicked('conveyed')) dialog.pick('conveyed', true)
      this.#wasSent = true
      this.#draw()
    }
    return this.#tools.sendToMessenger({ rid: dialog.id, to, text: this.#text(), sent })
  }

  async #returnRequest(): Promise<void> {
    const dialog = this.#dialog
    if (!(await confirmed({ title: 'Вернуть в работу?', no: 'Отмена', outside: false }))) return
    // `blockUI` is called as soon as the request has been started, since it is an argument. The
    // function that it returns runs when the request settles, also after a failure.
    const reply = await send(requestsPath(this.#tools.desk, 'return'), { id: dialog.id }).finally(
      blockUI(dialog.element),
    )
    // The lists are refreshed even if the card has been closed in the meantime.
    if (reply?.ok) this.#tools.refreshLists()
    // Reopening depends on the visit and not on the success, so a refused return also loads the
    // card anew, while a card that the user has left isn't brought back.
    if (dialog.visit.alive) this.#tools.open(dialog.id, dialog.text('tab_name'))
    if (reply?.ok) tell('success', 'Заявка возвращена', 'в работу')
    else tell('error', 'Заявка не возвращена', reply?.mess ? sanitised(reply.mess) : undefined)
  }
}
