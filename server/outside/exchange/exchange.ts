/*
 * Connects softphones and callers' pages through one WebSocket server, telling them apart by the
 * path. A phone registers with a digest, after which `dial` can find it by number and create a
 * `Call`. Later SIP messages find their call by Call-ID, and the page's JSON messages go to the
 * call held for its socket. When the page asks for it, the start and end of a call are also pushed
 * to the account that owns the number.
 */
import { randomUUID } from 'node:crypto'
import type { AddressInfo } from 'node:net'
import { type WebSocket, WebSocketServer } from 'ws'
import type { Firm } from '../../engine/firm.ts'
import { callButtons } from '../../modules/company/telephony.ts'
import { accountWith, exchangePorts } from '../../modules/staff/telephony.ts'
import type { PushChannel } from '../../push.ts'
import type { OutsidePiece } from '../pieces.ts'
import { Call, type Dialled } from './call.ts'
import { parse, proves, replyTo, type SipMessage, userIn } from './sip.ts'

/** The telephone exchange: softphones register at `/ws`, and the page `/outside/telephone.html` calls them. */
export async function exchange(firm: Firm, push: PushChannel['send']): Promise<OutsidePiece> {
  const server = new WebSocketServer({ host: '127.0.0.1', port: 0 })
  await new Promise((resolve) => server.once('listening', resolve))
  const { port } = server.address() as AddressInfo
  exchangePorts.set(firm, port)
  /** Every window registers; the last one of a number that is still open rings. */
  const phones = new Map<WebSocket, string>()
  // An ended call stays here until its phone disconnects, so the phone's late reply to a CANCEL or
  // BYE still finds it.
  const calls = new Map<string, Call>()

  server.on('connection', (socket, { url }) => (url === '/ws' ? servePhone(socket) : serveCaller(socket)))

  function servePhone(phone: WebSocket) {
    // One nonce lasts for the whole connection, so repeated registrations can use it again.
    const nonce = randomUUID()
    phone.on('message', (data) => {
      const message = parse(String(data))
      if (message.method === 'REGISTER') phone.send(register(phone, message, nonce))
      else calls.get(message.header('Call-ID'))?.take(message)
    })
    phone.on('close', () => {
      phones.delete(phone)
      for (const [id, call] of calls) {
        if (call.phone !== phone) continue
        call.end({ cmd: 'ended' })
        calls.delete(id)
      }
    })
  }

  // A request without credentials is challenged with the nonce. An unknown number and a wrong
  // password get the same 403.
  function register(phone: WebSocket, request: SipMessage, nonce: string): string {
    if (!request.header('Authorization'))
      return replyTo(request, '401 Unauthorized', {
        'WWW-Authenticate': `Digest realm="exchange", nonce="${nonce}"`,
      })
    const account = accountWith(firm, userIn(request.header('To')))
    if (!account || !proves(request, account.secret, nonce)) return replyTo(request, '403 Forbidden')
    // `Expires: 0` withdraws the phone. Registering again without withdrawing keeps the phone's
    // old place in the map, so it does not become the last one.
    if (request.header('Expires') === '0') phones.delete(phone)
    else phones.set(phone, account.phone)
    return replyTo(request, '200 OK', { Contact: request.header('Contact') })
  }

  function serveCaller(caller: WebSocket) {
    // The latest call dialled from this page; a failed dial leaves it undefined, and a hang-up
    // then does nothing.
    let call: Call | undefined
    caller.on('message', (data) => {
      const message: Dialled & { cmd: string; announced: boolean } = JSON.parse(String(data))
      if (message.cmd === 'dial') call = dial(caller, message, message.announced)
      else if (message.cmd === 'answer') call?.answerOffer(message.sdp)
      else call?.hangUp()
    })
    // Closing the page counts as hanging up.
    caller.on('close', () => call?.hangUp())
  }

  function dial(caller: WebSocket, dialled: Dialled, isAnnounced: boolean): Call | undefined {
    const { from, to, trunk } = dialled
    // A map keeps insertion order. If windows A and then B registered 101, B rings; once B has
    // closed, A does.
    const [phone] = [...phones].findLast(([, number]) => number === to) ?? []
    const account = accountWith(firm, to)
    if (!phone || !account) return void caller.send(JSON.stringify({ cmd: 'unreachable' }))
    const btn = callButtons(firm, trunk)
    // Reads `call` only when it runs, so it must not be called before the constructor below has
    // returned.
    const announce = (action: string) =>
      isAnnounced &&
      push({ cmd: 'atsAction', action, id: call.id, phone: to, from, cid: from, trunk, btn }, account.id)
    const call: Call = new Call(caller, phone, dialled, () => announce('end_call'))
    // Stored before control returns to the event loop, so the phone's first reply can already find
    // the call.
    calls.set(call.id, call)
    announce('incoming_call')
    return call
  }

  return {
    answers: { exchange: () => ({ address: `ws://127.0.0.1:${port}/caller` }) },
    close() {
      for (const socket of server.clients) socket.terminate()
      server.close()
    },
  }
}
