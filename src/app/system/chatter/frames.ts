/*
 * Translates between the chat server's JSON frames and the few events that the chat acts on.
 * `readFrame` narrows a frame step by step and gives undefined as soon as something needed is
 * absent; `subscription` writes the reply to a welcome.
 */
import { fromJson } from '#lib/text/json.ts'
import type { ChatParameters, Message } from './records.ts'

export type ChatEvent =
  | { kind: 'welcome' }
  | { kind: 'typing'; conversationId: number; isTyping: boolean }
  | { kind: 'message'; conversationId: number; message: Message }

interface Frame {
  type?: string
  message?: {
    event?: string
    data?: Message & { conversation_id?: number; conversation?: { id?: number } }
  }
}

/** What a frame of the socket tells; nothing for pings, confirmations and whatever can't be read. */
export function readFrame(text: string): ChatEvent | undefined {
  // The fallback also covers a frame that is the JSON value `null`, which can't be destructured.
  const { type, message } = fromJson<Frame>(text) ?? {}
  if (type === 'welcome') return { kind: 'welcome' }
  if (type === 'ping' || !message?.data) return undefined
  const { event, data } = message
  // `Number` matters because threads are kept in a map with numeric keys, where '4' and 4 would be
  // two conversations.
  if (event === 'message.created' && data.conversation_id)
    return { kind: 'message', conversationId: Number(data.conversation_id), message: data }
  const isTyping = event === 'conversation.typing_on'
  if ((isTyping || event === 'conversation.typing_off') && data.conversation?.id)
    return { kind: 'typing', conversationId: Number(data.conversation.id), isTyping }
  return undefined
}

/**
 * `identifier` is JSON inside JSON, so it is stringified twice, with its keys in the order written
 * here.
 */
export const subscription = ({ pubsub_token, account_id, id }: ChatParameters): string =>
  JSON.stringify({
    command: 'subscribe',
    identifier: JSON.stringify({ channel: 'RoomChannel', pubsub_token, account_id, user_id: id }),
  })
