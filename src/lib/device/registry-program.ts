import { GConf, outside } from '../config.ts'

/** The program on the user's machine that holds the session with the state registry. */
export interface ProgramMessage {
  cmd: string
  [field: string]: unknown
}

export interface ProgramEvents {
  opened(): void
  failed(): void
  closed(): void
  received(message: ProgramMessage): void
}

const ownAddress = 'ws://127.0.0.1:1980'

let socket: WebSocket | undefined

export const isProgramOpen = () => socket?.readyState === WebSocket.OPEN

function log(direction: string, { code: _key, head: _session, ...shown }: ProgramMessage): void {
  if (GConf.debug) console.log(`Korvim Sync ${direction}`, shown)
}

/** Unreadable messages are dropped, and so are those whose handler fails. */
function receive(text: unknown, events: ProgramEvents): void {
  try {
    const message: ProgramMessage = JSON.parse(String(text))
    if (typeof message?.cmd !== 'string') return
    log('→', message)
    events.received(message)
  } catch (failure) {
    console.warn(failure)
  }
}

/** Opens the connection unless there is one. Messages of earlier connections are ignored from then on. */
export function connectProgram(events: ProgramEvents): void {
  if (socket && socket.readyState <= WebSocket.OPEN) return
  if (socket) Object.assign(socket, { onopen: null, onerror: null, onclose: null, onmessage: null })
  try {
    socket = new WebSocket(outside('registryProgram') || ownAddress)
  } catch {
    events.closed()
    return
  }
  socket.onopen = events.opened
  socket.onerror = events.failed
  socket.onclose = events.closed
  socket.onmessage = ({ data }) => receive(data, events)
}

/** Sends a message as one binary frame; false when the connection is not open. */
export function tellProgram(message: ProgramMessage): boolean {
  if (!isProgramOpen()) return false
  log('←', message)
  socket?.send(new Blob([JSON.stringify(message)], { type: 'application/json' }))
  return true
}
