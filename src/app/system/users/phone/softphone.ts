/*
 * Registers the signed-in user's phone at the exchange and shows its state in the top bar. start
 * makes a Softphone when the account is complete; connection opens a visit and an agent, whose
 * events change the state or create an IncomingCall, and disconnect ends that visit. The bar is
 * drawn from the softphone variable and the calls set, so a change to either needs redrawFrame to
 * show.
 */
import { UA, WebSocketInterface } from 'jssip'
import type { RTCSessionEvent } from 'jssip/lib/UA.js'
import { html, nothing } from 'lit-html'
import { GConf } from '#lib/config.ts'
import { data } from '#lib/data/settings.ts'
import { confirmed } from '#lib/dialog/question.ts'
import { addToFrame, redrawFrame } from '#lib/page/frame.ts'
import { exchangeAddress } from '#lib/server/address.ts'
import { holds } from '#lib/unsaved.ts'
import type { Visit } from '#lib/visit.ts'
import { log } from './audio.ts'
import { calls, IncomingCall } from './call.ts'
import { deviceFields, listDevices } from './devices.ts'
import './phone.css'
import { disconnected } from './settings.ts'

interface Account {
  server: string
  port: string | number
  phone: string
  secret: string
}

/**
 * The exchange is asked to keep a registration for three minutes; the library renews it before it
 * runs out.
 */
const registrationSeconds = 180

const states = {
  connecting: { label: 'Подключение к АТС', color: '' },
  registered: { label: 'Телефон на связи', color: 'text-success' },
  failed: { label: 'Нет связи с АТС', color: 'text-danger' },
  off: { label: 'Телефон отключён', color: 'text-danger' },
}

/** Takes the calls of one account for as long as a sign-in lasts. */
class Softphone {
  state: keyof typeof states = 'off'
  readonly #account: Account
  readonly #session: Visit
  #connected?: Visit

  constructor(account: Account, session: Visit) {
    this.#account = account
    this.#session = session
  }

  /**
   * An arrow field, because topBarItems takes it off the object and uses it as a click handler.
   * The stored wish for no calls is cleared, and the previous visit is ended before a new agent
   * starts, so that two agents don't take the same calls.
   */
  connection = (): void => {
    disconnected.remove()
    this.#connected?.end()
    const visit = this.#session.inner()
    this.#connected = visit
    const agent = userAgent(this.#account)
    const show = (state: Softphone['state'], ...line: unknown[]) => {
      log(...line)
      // An agent that is being stopped can still report; without this test it would overwrite the
      // state of its successor or of a phone switched off.
      if (visit.alive) this.#show(state)
    }
    agent.on('registered', () => show('registered', 'SIP IS registered'))
    agent.on('registrationFailed', ({ cause }) => show('failed', 'SIP registration FAILED', cause))
    agent.on('disconnected', ({ reason }) => show('failed', 'SIP registration FAILED', reason))
    agent.on('unregistered', () => show('off', 'SIP IS UNREGISTERED'))
    agent.on('newRTCSession', ({ session }: RTCSessionEvent) => new IncomingCall(session, visit))
    visit.onEnd(() => agent.stop())
    // Shown before the start, so it can't overwrite what the agent reports.
    this.#show('connecting')
    agent.start()
  }

  disconnect = async (): Promise<void> => {
    const question = { title: 'Отключиться от АТС?', text: 'После отключения Вы не сможете получать звонки' }
    if (!(await confirmed({ ...question, outside: false }))) return
    // Stored, so the phone stays off at the next sign-in until connection removes the mark.
    disconnected.set(1)
    this.#connected?.end()
    this.#show('off')
  }

  #show(state: Softphone['state']): void {
    this.state = state
    redrawFrame()
  }
}

function userAgent({ server, port, phone, secret }: Account): UA {
  const uri = `sip:${phone}@${server}`
  return new UA({
    sockets: new WebSocketInterface(exchangeAddress(server, port)),
    uri,
    contact_uri: uri,
    password: secret,
    register_expires: registrationSeconds,
    user_agent: `Korvim v${GConf.ver}`,
  })
}

let softphone: Softphone | undefined

function topBarItems({ state, connection, disconnect }: Softphone) {
  const { label, color } = states[state]
  const isRinging = [...calls].some(({ startedAt }) => !startedAt)
  // The call connected last comes first, and the hang-up button ends that one: of starts at 1000
  // and 5000 it picks 5000.
  const talking = [...calls]
    .filter(({ startedAt }) => startedAt)
    .sort((one, other) => other.startedAt! - one.startedAt!)[0]
  return html`<div class="dropdown" id="ipPhone">
      <button type="button" class="btn btn-icon" data-toggle="dropdown" aria-expanded="false" title=${label} aria-label=${label} @click=${listDevices}>
        <i class="fas fa-headset ${color} ${isRinging ? 'fa-shake' : ''}" aria-hidden="true"></i>
      </button>
      <div class="dropdown-menu dropdown-menu-end" id="ipSettings">
        <form @submit=${(event: Event) => event.preventDefault()}>
          <b class=${color}>${label}</b>
          ${deviceFields}
          <button type="button" class="btn btn-success" name="start" ?hidden=${state !== 'off'} @click=${connection}>Подключиться</button>
          <button type="button" class="btn btn-secondary" name="stop" ?hidden=${state === 'off'} @click=${disconnect}>Отключиться</button>
        </form>
      </div>
    </div>
    ${
      talking
        ? html`<button type="button" class="btn btn-icon" id="ipTerminate" title="Завершить вызов" aria-label="Завершить вызов" @click=${talking.terminate}>
          <i class="fas fa-phone-slash text-danger" aria-hidden="true"></i>
        </button>`
        : nothing
    }`
}

// Registered once at load; the view reads softphone at each drawing, so nothing shows before start
// has run.
addToFrame({ place: 'status', view: () => (softphone ? topBarItems(softphone) : nothing) })

export function start(session: Visit): void {
  const { server, port, phone, secret } = data.sets.user?.phone ?? {}
  // An account that lacks any part leaves the user without a phone and without its icon.
  if (!server || !port || !phone || !secret || !session.alive) return
  softphone = new Softphone({ server, port, phone, secret }, session)
  session.onEnd(() => {
    softphone = undefined
    redrawFrame()
  })
  holds(session, () => calls.size > 0, 'work')
  listDevices()
  // connection redraws through #show; a phone left off needs its own redraw to appear.
  if (disconnected.get()) redrawFrame()
  else softphone.connection()
}
