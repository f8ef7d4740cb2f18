import { type Signal, signal } from '../../signal.ts'
import { fromJson } from '../../text/json.ts'
import type { Visit } from '../../visit.ts'
import { pushAddress } from '../address.ts'
import { connection, headerRecord } from '../request.ts'

export interface PushMessage {
  cmd: string
  [field: string]: unknown
}

// A method type, so that a handler may declare the fields of its own messages.
export type PushHandler = { act(message: PushMessage): unknown }['act']

/** Command → handler, for the whole life of the window. Deployments may add their own. */
export const commands: Record<string, PushHandler> = {}

/** Every message, even one with an unknown command. */
export const pushed = signal<PushMessage>()

/** The channel was opened (true) or lost. */
export const channelChanged = signal<boolean>()

/**
 * The channel works again after a loss, the lock screen or a long silence, and pushes may have been missed meanwhile.
 * True if the connection is known to have been broken.
 */
export const channelRestored = signal<boolean>()

const followed = new Map<string, Signal<PushMessage>>()

/** Handles the pushes of a command until the visit ends; without a visit, for good. */
export function whenPushed<M>(command: string, act: (message: M & PushMessage) => unknown, visit?: Visit) {
  const follower: PushHandler = act
  const arrival = followed.get(command) ?? signal<PushMessage>()
  followed.set(command, arrival)
  arrival.on(follower, visit)
}

function dispatch(text: unknown): void {
  const message = fromJson<PushMessage>(String(text))
  if (typeof message?.cmd !== 'string') return
  try {
    if (Object.hasOwn(commands, message.cmd)) commands[message.cmd]?.(message)
  } catch (failure) {
    console.error(failure)
  }
  followed.get(message.cmd)?.tell(message)
  pushed.tell(message)
}

const reconnectDelay = 2000
const openingLimit = 20_000

interface Channel {
  /** The socket of this window, and the session that it belongs to. */
  socket?: WebSocket
  visit?: Visit
  isOpen: boolean
  stopWaiting: () => void
  longestSilence?: number
}

const channel: Channel = { isOpen: false, stopWaiting() {} }

export const pushSocket = () => channel.socket

/** Whether pushes reach this window, as far as known. */
export const isChannelOpen = () => channel.isOpen

function tellOpen(isOpen: boolean): void {
  channel.isOpen = isOpen
  channelChanged.tell(isOpen)
}

function socketTo(remoteId: string | null): WebSocket | undefined {
  const [port] = remoteId?.split('-') ?? []
  try {
    return port ? new WebSocket(pushAddress(connection.url, port)) : undefined
  } catch {
    return undefined
  }
}

/** Opens the session's channel, once. It reconnects when it is lost, and closes with the session. */
export function openPushChannel(visit: Visit): void {
  if (channel.visit === visit || !connect(visit)) return
  channel.visit = visit
  visit.on(window, 'offline', reconnect)
  visit.on(window, 'online', () => channel.socket?.readyState === WebSocket.OPEN || reconnect())
  visit.onEnd(() => {
    channel.isOpen = false
    channel.socket?.close()
  })
}

/** Replaces the socket. Connections may break without an event, so whoever notices calls this. */
export function reconnect(): void {
  if (!channel.visit?.alive) return
  tellOpen(false)
  replaceSocket(channel.visit)
}

/**
 * From now on a socket that was silent for so many milliseconds is replaced, without a message to the user: the
 * server need not send anything regularly, so the socket may still work.
 */
export function renewWhenSilent(milliseconds: number): void {
  channel.longestSilence = milliseconds
  if (channel.socket?.readyState === WebSocket.OPEN) awaitMessage()
}

function awaitMessage(): void {
  const { visit, longestSilence } = channel
  channel.stopWaiting()
  if (!visit || !longestSilence) return
  channel.stopWaiting = visit.after(longestSilence, () => replaceSocket(visit))
}

function replaceSocket(visit: Visit): void {
  channel.stopWaiting()
  channel.socket?.close()
  connect(visit)
}

function connect(visit: Visit): boolean {
  const socket = socketTo(sessionStorage.getItem('KV_RemoteID'))
  if (!socket) return false
  const isAgain = channel.socket !== undefined
  channel.socket = socket
  channel.stopWaiting = visit.after(openingLimit, reconnect)
  let isRestored = false
  let wasBroken = false
  socket.onopen = () => {
    socket.send(new TextEncoder().encode(JSON.stringify({ cmd: 'auth', ...headerRecord() })))
    awaitMessage()
    wasBroken = !channel.isOpen
    tellOpen(true)
  }
  socket.onmessage = ({ data }) => {
    if (!visit.alive) return
    awaitMessage()
    // A server may close each socket right after opening it. Only a message proves that the channel works.
    if (isAgain && !isRestored) channelRestored.tell(wasBroken)
    isRestored = true
    dispatch(data)
  }
  socket.onclose = () => {
    if (channel.socket !== socket) return
    channel.stopWaiting()
    tellOpen(false)
    channel.stopWaiting = visit.after(reconnectDelay, () => connect(visit))
  }
  return true
}
