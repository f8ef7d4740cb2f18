import { outside } from '../config.ts'
import { signal } from '../signal.ts'

/** The program on the user's machine that holds the session with the state registry. */
export interface ProgramMessage {
  cmd: string
  [field: string]: unknown
}

const ownAddress = 'ws://127.0.0.1:1980'

export const programSaid = signal<ProgramMessage>()
export const programConnection = signal<'opened' | 'failed' | 'closed'>()

let socket: WebSocket | undefined
let isConnected = false

programSaid.on(({ cmd, connect }) => {
  if (cmd === 'changeStatus') isConnected = Boolean(connect)
})
programConnection.on((state) => {
  if (state !== 'opened') isConnected = false
})

/** Whether the program holds a session with the registry. */
export const isRegistryConnected = () => isConnected

export const isProgramOpen = () => socket?.readyState === WebSocket.OPEN

function take(text: unknown): void {
  try {
    const message: ProgramMessage = JSON.parse(String(text))
    if (typeof message?.cmd === 'string') programSaid.tell(message)
  } catch {
    console.warn('Непонятное сообщение Korvim Sync')
  }
}

/** Opens the connection, when it is not open yet. */
export function connectProgram(): void {
  if (socket && socket.readyState <= WebSocket.OPEN) return
  const opening = new WebSocket(outside('registryProgram') || ownAddress)
  socket = opening
  opening.onopen = () => programConnection.tell('opened')
  opening.onerror = () => programConnection.tell('failed')
  opening.onclose = () => programConnection.tell('closed')
  opening.onmessage = ({ data }) => take(data)
}

/** Every message is sent as one binary frame. */
export const tellProgram = (message: ProgramMessage) =>
  socket?.send(new Blob([JSON.stringify(message)], { type: 'application/json' }))
