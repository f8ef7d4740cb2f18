/*
 * Serves the employees' side of the chat through a single handler, where the api field selects the
 * conversation list, the history or sending. All three require a chat account, and the last two an
 * existing conversation. The same account is put into the session, so the client learns whether
 * the chat is available.
 */
import { defineModule, type Firm, numberOf, Refusal, takes, textOf, type Values } from '#server/authoring.ts'
import { chatAccount, conversations, messages, messagesOf, write } from './conversations.ts'

const historyLength = 20

function latestConversations(firm: Firm) {
  const shown = [...firm.table(conversations)].map(({ id, name, referer, unread }) => {
    const last = messagesOf(firm, id).at(-1)
    return {
      id,
      unread_count: unread,
      timestamp: last?.created_at ?? 0,
      meta: { sender: { name, thumbnail: '' } },
      last_non_activity_message: last,
      additional_attributes: referer ? { referer } : {},
    }
  })
  return shown.sort((one, other) => other.timestamp - one.timestamp)
}

const relay = takes(['api', 'id', 'mess', 'message', 'echo'], ({ fields, firm, uid }) => {
  if (!chatAccount(firm, uid)) throw new Refusal(403, { title: 'Чат не подключён' })
  // The list concerns no single conversation, so it is answered before the id is checked.
  if (fields.api === 'widget') return { data: { payload: latestConversations(firm) } }
  const conversation = numberOf(fields.id)
  if (!firm.table(conversations).find(conversation)) throw new Refusal(404, { title: 'Диалог не найден' })
  if (fields.api === 'messages') {
    // Asking for the history counts as reading it.
    firm.table(conversations).change(conversation, { unread: 0 })
    // mess is the oldest message the client has: with ids 1 to 100 and mess 61, the reply holds 41
    // to 60.
    const earlier = messagesOf(firm, conversation).filter(({ id }) => id < numberOf(fields.mess))
    return { payload: earlier.slice(-historyLength) }
  }
  if (fields.api !== 'send') throw new Refusal(400, { title: 'Неизвестное действие' })
  write(firm, { conversation, content: textOf(fields.message), author: uid, echo: textOf(fields.echo) })
  return { ok: true }
})

export default defineModule({
  entities: [conversations, messages],
  handlers: { 'system/chatter': relay },
  everybodyMay: 'all',
  session({ firm, uid }): Values {
    const chatter = chatAccount(firm, uid)
    return chatter ? { chatter } : {}
  },
})
