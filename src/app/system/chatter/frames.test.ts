/*
 * Checks how socket frames become chat events and how the subscription is written, without opening
 * a socket.
 */
import { expect, test } from '@playwright/test'
import { type ChatEvent, readFrame, subscription } from './frames.ts'

/**
 * `JSON.stringify` leaves out an undefined `type`, so a broadcast has that key only when a case
 * passes it.
 */
const broadcast = (event: string, data: unknown, type?: string) =>
  JSON.stringify({ type, message: { event, data } })
const message = { id: 9, content: 'Добрый день', conversation_id: 4 }
/**
 * Typing events carry the conversation's id nested, whereas a message has it flat as
 * `conversation_id`.
 */
const about = { conversation: { id: 4 } }

// The ping case carries a complete message, which proves that the type alone is enough to drop a
// frame.
test('frames are read as events, or dropped', () => {
  const cases: [string, ChatEvent | undefined][] = [
    ['{"type":"welcome"}', { kind: 'welcome' }],
    [broadcast('message.created', message), { kind: 'message', conversationId: 4, message }],
    [broadcast('conversation.typing_on', about), { kind: 'typing', conversationId: 4, isTyping: true }],
    [broadcast('conversation.typing_off', about), { kind: 'typing', conversationId: 4, isTyping: false }],
    [broadcast('message.created', message, 'ping'), undefined],
    [broadcast('message.created', { id: 9 }), undefined],
    [broadcast('conversation.typing_on', null), undefined],
    [broadcast('conversation.read', about), undefined],
    ['{"type":"confirm_subscription"}', undefined],
    ['{"message":17}', undefined],
    ['null', undefined],
    ['<html>', undefined],
  ]
  for (const [frame, event] of cases) expect(readFrame(frame), frame).toEqual(event)
})

// The outer object is parsed, so its key order is free; `identifier` is compared as a string, so
// there the order counts.
test('the subscription has its keys in the order that the chat server expects', () => {
  expect(JSON.parse(subscription({ id: 7, account_id: 1, pubsub_token: 't' }))).toEqual({
    command: 'subscribe',
    identifier: '{"channel":"RoomChannel","pubsub_token":"t","account_id":1,"user_id":7}',
  })
})
