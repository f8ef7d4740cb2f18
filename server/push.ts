/*
 * Opens a WebSocket server on the loopback address and passes JSON messages to windows that have
 * signed in. A window's message is read as a sign-in: an accepted token puts the socket and its
 * uid in a shared map, is answered with the version and starts a heartbeat. Heartbeats and send
 * both go through deliver, which asks mayHear for every message.
 */
import type { AddressInfo } from 'node:net'
import { type WebSocket, WebSocketServer } from 'ws'
import { version } from '../version.ts'
import type { PushMessage } from './engine/definition/definitions.ts'

/** The push channel: one socket for every open window. */
export interface PushChannel {
  /** The last four digits of its port; the first is always 2. */
  remoteId: string
  send(message: PushMessage, uid?: number): void
  close(): void
}

interface Sender {
  uidOf(token: string): number
  mayHear(uid: number, message: PushMessage): boolean
  heartbeat(): PushMessage[]
}

const heartbeatPause = 60_000

/**
 * `ownPort` is the stand-in's own port. The channel's port follows from it, so that open windows reconnect after a
 * restart.
 */
export async function openPushChannel(
  { uidOf, mayHear, heartbeat }: Sender,
  ownPort: number,
): Promise<PushChannel> {
  // Port 5173 gives 25173. The result has five digits and starts with 2, which remoteId relies on
  // when it cuts off the first.
  const server = await listening(ownPort ? 20_000 + (ownPort % 10_000) : randomPort())
  const windows = new Map<WebSocket, number>()

  function deliver(window: WebSocket, owner: number, message: PushMessage) {
    if (mayHear(owner, message)) window.send(JSON.stringify(message))
  }

  server.on('connection', (window) => {
    window.on('message', (data) => {
      const uid = uidOf(tokenIn(String(data)))
      // A uid of 0 stands for nobody, so the window is closed before it enters the map.
      if (!uid) return window.close()
      windows.set(window, uid)
      window.send(JSON.stringify({ cmd: 'auth', version }))
      const beat = () => {
        for (const message of heartbeat()) deliver(window, uid, message)
      }
      // Without unref the timer would keep the process alive.
      const timer = setInterval(beat, heartbeatPause).unref()
      window.on('close', () => clearInterval(timer))
      beat()
    })
    window.on('close', () => windows.delete(window))
  })

  return {
    remoteId: String((server.address() as AddressInfo).port).slice(1),
    send(message, uid) {
      // Without a uid, or with 0, the message goes to every signed-in window.
      for (const [window, owner] of windows) if (!uid || owner === uid) deliver(window, owner, message)
    },
    close() {
      for (const window of server.clients) window.terminate()
      server.close()
    },
  }
}

/** The token in a window's first message. */
function tokenIn(message: string): string {
  // Text that is not JSON, and JSON null, both end in the catch as no token.
  try {
    const { cmd, token } = JSON.parse(message)
    return cmd === 'auth' ? String(token) : ''
  } catch {
    return ''
  }
}

const randomPort = () => 20_000 + Math.floor(Math.random() * 10_000)

async function listening(port: number): Promise<WebSocketServer> {
  const server = new WebSocketServer({ host: '127.0.0.1', port })
  const isFree = await new Promise((resolve) => {
    server.once('listening', () => resolve(true))
    server.once('error', () => resolve(false))
  })
  // Any error on opening counts as a taken port, and a random one is tried next.
  return isFree ? server : listening(randomPort())
}
