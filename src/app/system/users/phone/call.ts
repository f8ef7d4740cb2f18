/*
 * Follows an incoming call from its first ring to its end and draws its card and buttons.
 * Constructing the object starts the ring tone, opens the card and listens to the session, whose
 * later events change the state. Voice playback and the running clock are tied to the call's own
 * visit, taken from the phone's, and ending it runs #clear. The top bar reads the calls set and
 * startedAt too, so changes to them are followed by redrawFrame.
 */
import type { RTCSession } from 'jssip/lib/RTCSession.js'
import { html, nothing, type TemplateResult } from 'lit-html'
import { showLine } from '#layout/services/calls.ts'
import { outside } from '#lib/config.ts'
import { toast } from '#lib/dialog/notice.ts'
import { askAndSend } from '#lib/form/ask.ts'
import * as field from '#lib/form/fields.ts'
import { redrawFrame } from '#lib/page/frame.ts'
import type { Visit } from '#lib/visit.ts'
import { playSong, playVoice } from './audio.ts'
import { chosenMicrophone } from './devices.ts'
import { talkTime } from './talk-time.ts'

const minNumberLength = 3
/**
 * Four redraws a second keep the clock at most about a quarter of a second behind.
 */
const tick = 250

/**
 * Keeps digits, * and #, so "8 (912) 34" becomes 891234; a missing value counts as nothing typed.
 */
const dialable = (typed: unknown) => String(typed ?? '').replace(/[^\d*#]/g, '')

/** The calls that ring or are connected, oldest first. */
export const calls = new Set<IncomingCall>()

/** One call from its first ring to its end. Closing its card doesn't end it. */
export class IncomingCall {
  /** When it was connected. */
  startedAt?: number
  readonly #session: RTCSession
  readonly #visit: Visit
  readonly #card: ReturnType<typeof showLine>
  /**
   * The tone starts here, before the constructor's body runs. The stop function is called on
   * answering and again in #clear, which also covers a call nobody answered.
   */
  readonly #stopRinging = playSong('ringing.ogg', true)
  #isAnswered = false

  constructor(session: RTCSession, phone: Visit) {
    const { uri, display_name } = session.remote_identity
    this.#session = session
    this.#visit = phone.inner()
    this.#card = showLine({
      session: session.id,
      number: uri.user ?? '',
      label: display_name ?? '',
      controls: () => this.#controls(),
    })
    this.#visit.onEnd(() => this.#clear())
    // Must be attached before the call is answered, since answering creates the connection. Each
    // remote track plays in a stream of its own and stops with the visit.
    session.on('peerconnection', ({ peerconnection }) =>
      peerconnection.addEventListener('track', ({ track }) =>
        this.#visit.onEnd(playVoice(new MediaStream([track]))),
      ),
    )
    session.on('confirmed', () => this.#connected())
    session.on('ended', () => this.#finish('put.ogg'))
    session.on('failed', () => this.#finish('busy.ogg'))
    session.on('getusermediafailed', () =>
      toast('error', 'Разрешите браузеру пользоваться микрофоном', 'Звонок не принят'),
    )
    calls.add(this)
    redrawFrame()
  }

  terminate = (): void => {
    if (!this.#session.isEnded()) this.#session.terminate()
  }

  async #answer(): Promise<void> {
    const stun = outside('stunServer')
    // Set before the wait for the microphone, so the redraw right after the click already shows
    // the button disabled.
    this.#isAnswered = true
    this.#stopRinging()
    const audio = await this.#visit.keep(chosenMicrophone())
    // Without a STUN server the list is empty, and only the computer's own addresses are offered
    // for the connection.
    this.#session.answer({
      mediaConstraints: { audio, video: false },
      pcConfig: { iceServers: stun ? [{ urls: stun }] : [] },
    })
  }

  #connected(): void {
    this.startedAt = Date.now()
    this.#visit.every(tick, this.#card.redraw)
    this.#card.redraw()
    redrawFrame()
  }

  #finish(signal: string): void {
    // Tested before the visit is ended below; when it was already over, no signal sounds.
    if (this.#visit.alive) playSong(signal)
    this.#visit.end()
  }

  #clear(): void {
    this.#stopRinging()
    this.#card.close()
    calls.delete(this)
    redrawFrame()
  }

  #transfer() {
    return askAndSend({
      title: 'Перевести на номер: ',
      fields: [field.phone('number', 'Номер', { id: 'InpPhoneTransNumber' })],
      yes: 'Переадресовать',
      check: (form) =>
        dialable(form.text('number')).length < minNumberLength
          ? 'Номер телефона для переадресации'
          : undefined,
      send: ({ number }) => this.#refer(dialable(number)),
    })
  }

  /** Resolves once the exchange has accepted the transfer. */
  #refer(number: string): Promise<unknown> {
    const session = this.#session
    if (session.isEnded()) throw new Error('Разговор уже окончен')
    // A copy, so that changing the user leaves the session's own address as it was; the host stays
    // the same.
    const target = session.local_identity.uri.clone()
    target.user = number
    // Two failures are told apart: requestFailed means the request itself was refused and rejects
    // the promise; failed comes later, when the promise is already resolved, so a notice is the
    // only way left to report it.
    return new Promise((resolve, reject) => {
      const requestFailed = () => reject(new Error('АТС не перевела звонок'))
      const failed = () => toast('error', `Не удалось перевести звонок на ${number}`)
      session.refer(target, { eventHandlers: { requestSucceeded: resolve, requestFailed, failed } })
    })
  }

  #button(
    action: string,
    look: string,
    act: () => unknown,
    { label = '', title = '', icon = '' },
  ): TemplateResult {
    // act may return a promise, which isn't awaited: the card is redrawn with the state reached so
    // far.
    const run = () => {
      act()
      this.#card.redraw()
    }
    return html`<button
      type="button"
      class="btn btn-sm btn-${look}"
      data-action=${action}
      title=${title || nothing}
      aria-label=${title || nothing}
      ?disabled=${action === 'answer' && this.#isAnswered}
      @click=${run}
    ><i class="fas fa-fw fa-${icon}" aria-hidden="true"></i> ${label}</button>`
  }

  #controls(): TemplateResult {
    if (!this.startedAt)
      return html`<div class="callOptions"><div class="calling">
        ${this.#button('answer', 'success', () => this.#answer(), { label: 'Ответить', icon: 'phone' })}
        ${this.#button('decline', 'danger', this.terminate, { label: 'Отклонить', icon: 'phone-slash' })}
      </div></div>`
    const session = this.#session
    const mute = session.isMuted().audio
      ? this.#button('mute', 'danger', () => session.unmute(), {
          title: 'Включить звук',
          icon: 'microphone-slash',
        })
      : this.#button('mute', 'success', () => session.mute(), { title: 'Отключить звук', icon: 'microphone' })
    const hold = session.isOnHold().local
      ? this.#button('hold', 'danger', () => session.unhold(), { title: 'Снять с удержания', icon: 'pause' })
      : this.#button('hold', 'success', () => session.hold(), {
          title: 'Поставить на удержание',
          icon: 'play',
        })
    return html`<div class="callOptions">
      <div><b>Идет разговор: <span class="call-time">${talkTime(Date.now() - this.startedAt)}</span></b></div>
      <div>
        ${this.#button('transfer', 'light', () => this.#transfer(), { title: 'Перевести звонок', icon: 'share' })} ${mute} ${hold}
        ${this.#button('terminate', 'danger ms-auto', this.terminate, { title: 'Завершить вызов', icon: 'phone-slash' })}
      </div>
    </div>`
  }
}
