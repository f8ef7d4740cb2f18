import { type Signal, signal } from '../../signal.ts'
import { fromJson } from '../../text/json.ts'
import type { Visit } from '../../visit.ts'
import { pushAddress } from '../address.ts'
import { connection, headerRecord } from '../request.ts'

export interface PushMessage {
  cmd: string
  [field: string]: unknown
}

// Written as a method, so that a handler may say which fields its own messages have.
export type PushHandler = { act(message: PushMessage): unknown }['act']

/** Command → the handler that stays as long as the page; a deployment may add its own. */
export const commands: Record<string, PushHandler> = {}

/** Every message, whether or not a command of that name is known. */
export const pushed = signal<PushMessage>()

/** The channel has opened, or has been lost. */
export const channelChanged = signal<boolean>()

/**
 * Messages come again after a loss, the lock screen or a long silence: what was pushed meanwhile is missing. True when
 * the connection was broken, as far as anybody knows.
 */
export const channelRestored = signal<boolean>()

const followed = new Map<string, Signal<PushMessage>>()

/** Follows a command as long as a visit lasts, or the client runs. */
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
  /** The window's only socket, and the sign-in that it belongs to. */
  socket?: WebSocket
  visit?: Visit
  isOpen: boolean
  stopWaiting: () => void
  longestSilence?: number
}

const channel: Channel = { isOpen: false, stopWaiting() {} }

export const pushSocket = () => channel.socket

/** The server's messages reach this window, as far as anybody knows. */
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

/** Opens the session's channel, once. It reconnects when lost and closes with the session. */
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

/** A connection may die without a word: whoever notices gives the socket up for lost. */
export function reconnect(): void {
  if (!channel.visit?.alive) return
  tellOpen(false)
  replaceSocket(channel.visit)
}

/**
 * From now on a socket from which nothing has come for so many milliseconds is replaced, unseen by the user. The
 * server promises no regular message, so a silent socket may well be alive.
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
    // A server may drop each socket as soon as it is open: only what it sends shows that it is back.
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
