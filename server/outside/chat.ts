/*
 * Serves chat windows over a WebSocket and gives a visitor's page its HTTP answers. A window is
 * welcomed, sends a subscribe frame that is checked against the firm's chat account, and from then
 * on receives the broadcast events. The port and `broadcast` are registered in `chatServers` under
 * the firm, so that code holding the firm can reach the windows.
 */
import type { AddressInfo } from 'node:net'
import { type WebSocket, WebSocketServer } from 'ws'
import type { Firm } from '../engine/firm.ts'
import { isTicked, numberOf, textOf } from '../http/fields.ts'
import {
  chatAccount,
  chatServers,
  connectChat,
  conversations,
  messagesOf,
  write,
} from '../modules/chat/conversations.ts'
import type { OutsidePiece } from './pieces.ts'

/**
 * In milliseconds.
 */
const pingPause = 3000

/** The chat server: the staff's windows subscribe at `/cable`, and a visitor writes from `/outside/chat.html`. */
export async function chat(firm: Firm): Promise<OutsidePiece> {
  // Port 0 takes any free port, so the address can be read only after `listening`.
  const server = new WebSocketServer({ host: '127.0.0.1', port: 0, path: '/cable' })
  await new Promise((resolve) => server.once('listening', resolve))
  // Socket → the identifier text exactly as the window sent it, since it is repeated in the frames
  // sent back. A second subscription of a socket replaces the first.
  const subscribers = new Map<WebSocket, string>()
  const send = (socket: WebSocket, frame: object) => socket.send(JSON.stringify(frame))

  function broadcast(event: string, data: object) {
    for (const [socket, identifier] of subscribers) send(socket, { identifier, message: { event, data } })
  }

  function subscribe(socket: WebSocket, frame: string) {
    const { command, identifier } = JSON.parse(frame)
    // The identifier is JSON inside JSON, hence the second parse. A malformed frame throws, and
    // the message handler then closes the socket.
    const { channel, pubsub_token, user_id } = JSON.parse(identifier)
    const account = chatAccount(firm, user_id)
    const isAccepted =
      command === 'subscribe' && channel === 'RoomChannel' && account && account.pubsub_token === pubsub_token
    if (isAccepted) subscribers.set(socket, identifier)
    send(socket, { identifier, type: isAccepted ? 'confirm_subscription' : 'reject_subscription' })
  }

  server.on('connection', (socket) => {
    // `unref` keeps this timer from holding the process open.
    const ping = setInterval(() => send(socket, { type: 'ping', message: Date.now() }), pingPause).unref()
    socket.on('message', (data) => {
      try {
        subscribe(socket, String(data))
      } catch {
        socket.close()
      }
    })
    socket.on('close', () => {
      clearInterval(ping)
      subscribers.delete(socket)
    })
    send(socket, { type: 'welcome' })
  })
  chatServers.set(firm, { port: (server.address() as AddressInfo).port, broadcast })

  return {
    answers: {
      'chat/connect'() {
        connectChat(firm)
        return {}
      },
      'chat/write'({ id, name, referer, text }) {
        const table = firm.table(conversations)
        // An unknown or missing id starts a new conversation; the visitor's page has to send the
        // returned id to continue it.
        const conversation =
          table.find(numberOf(id)) ?? table.add({ name: textOf(name), referer: textOf(referer) })
        write(firm, { conversation: conversation.id, content: textOf(text) })
        return { id: conversation.id }
      },
      'chat/typing'({ id, on }) {
        broadcast(`conversation.typing_${isTicked(on) ? 'on' : 'off'}`, {
          conversation: { id: numberOf(id) },
        })
        return {}
      },
      'chat/messages': ({ id }) => messagesOf(firm, numberOf(id)),
    },
    close() {
      // Cuts the windows off without waiting for a closing handshake.
      for (const socket of server.clients) socket.terminate()
      server.close()
    },
  }
}
