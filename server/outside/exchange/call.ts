/*
 * Carries the signalling of one call between a page's JSON socket and a softphone's SIP socket.
 * The constructor rings the phone at once; afterwards `take` receives what the phone sends, while
 * `answerOffer` and `hangUp` act for the page. SDP passes through unchanged in both directions.
 * The ways to finish meet in `end`, which moves the state to `over` a single time.
 */
import { randomUUID } from 'node:crypto'
import type { WebSocket } from 'ws'
import { compose, replyTo, type SipMessage, userIn } from './sip.ts'

export interface Dialled {
  from: string
  to: string
  trunk: string
  sdp: string
}

/**
 * SIP requires a branch to begin with this prefix; a fresh branch marks a new transaction.
 */
const newBranch = () => `z9hG4bK${randomUUID()}`
const contact = '<sip:exchange@127.0.0.1;transport=ws>'

/** One call from the caller's page, which speaks JSON, to a softphone, which speaks SIP. Sound goes between the two. */
export class Call {
  /**
   * Also the Call-ID and the tag of the From header in the requests sent to the phone.
   */
  readonly id = randomUUID()
  readonly phone: WebSocket
  readonly #caller: WebSocket
  readonly #dialled: Dialled
  readonly #ended: () => void
  /**
   * Kept because a CANCEL, and the ACK of a refusal, must carry the branch of the INVITE they
   * belong to.
   */
  readonly #inviteBranch = newBranch()
  /**
   * Replaced by the phone's own To header, with its tag, once it answers the INVITE.
   */
  #to: string
  #sequence = 1
  #state: 'ringing' | 'talking' | 'over' = 'ringing'
  /** The softphone's offer to hold or resume, while the caller's page answers it. */
  #offer?: SipMessage

  constructor(caller: WebSocket, phone: WebSocket, dialled: Dialled, ended: () => void) {
    this.#caller = caller
    this.phone = phone
    this.#dialled = dialled
    this.#ended = ended
    this.#to = `<sip:${dialled.to}@127.0.0.1>`
    this.#request('INVITE', { sequence: 1, branch: this.#inviteBranch, body: dialled.sdp })
  }

  /**
   * Provisional replies such as 180, and replies to other methods, need no action.
   */
  take(message: SipMessage): void {
    if (!message.status) this.#takeRequest(message)
    else if (message.method === 'INVITE' && message.status >= 200) this.#takeAnswer(message)
  }

  answerOffer(sdp: string): void {
    if (this.#offer) this.phone.send(replyTo(this.#offer, '200 OK', { Contact: contact }, sdp))
    // Cleared so that a repeated answer sends nothing.
    this.#offer = undefined
  }

  /**
   * A ringing call is cancelled and an answered one gets a BYE. Once the call is over nothing is
   * sent, so closing the page afterwards is harmless.
   */
  hangUp(): void {
    if (this.#state === 'ringing') this.#request('CANCEL', { sequence: 1, branch: this.#inviteBranch })
    if (this.#state === 'talking') this.#request('BYE')
    this.end({ cmd: 'ended' })
  }

  end(outcome: { cmd: string; to?: string }): void {
    if (this.#state === 'over') return
    this.#state = 'over'
    this.#caller.send(JSON.stringify(outcome))
    this.#ended()
  }

  #takeAnswer({ status, header, body }: SipMessage): void {
    this.#to = header('To')
    // The ACK goes out even when the call is already over, as after a CANCEL, because the phone
    // waits for it. For a 200 it is a transaction of its own.
    this.#request('ACK', { sequence: 1, branch: status === 200 ? newBranch() : this.#inviteBranch })
    if (status !== 200) this.end({ cmd: 'declined' })
    // A repeated 200 stops here, so the page gets `answered` once.
    if (this.#state !== 'ringing') return
    this.#state = 'talking'
    this.#caller.send(JSON.stringify({ cmd: 'answered', sdp: body }))
  }

  #takeRequest(request: SipMessage): void {
    const { method, body } = request
    // SIP never answers an ACK.
    if (method === 'ACK') return
    if (method === 'INVITE') {
      // The reply waits until the page has produced its own SDP.
      this.#offer = request
      this.#caller.send(JSON.stringify({ cmd: 'offer', sdp: body }))
    } else if (method === 'REFER') this.#transfer(request)
    else this.phone.send(replyTo(request, '200 OK'))
    if (method === 'BYE') this.end({ cmd: 'ended' })
  }

  /** The caller's page dials the new number itself. */
  #transfer(request: SipMessage): void {
    this.phone.send(replyTo(request, '202 Accepted', { Contact: contact }))
    this.#request('BYE')
    this.end({ cmd: 'transferred', to: userIn(request.header('Refer-To')) })
  }

  /**
   * The default counts up only when no sequence is passed: the INVITE, its ACK and CANCEL use 1,
   * and a later BYE gets 2.
   */
  #request(method: string, { sequence = ++this.#sequence, branch = newBranch(), body = '' } = {}): void {
    const { from, to, trunk } = this.#dialled
    const headers = {
      Via: `SIP/2.0/WS 127.0.0.1;branch=${branch}`,
      'Max-Forwards': 70,
      From: `${JSON.stringify(trunk)} <sip:${encodeURIComponent(from)}@127.0.0.1>;tag=${this.id}`,
      To: this.#to,
      'Call-ID': this.id,
      CSeq: `${sequence} ${method}`,
      Contact: contact,
    }
    this.phone.send(compose(`${method} sip:${to}@127.0.0.1 SIP/2.0`, headers, body))
  }
}
