/*
 * Keeps the conversations and messages of the visitor chat and passes new messages to the firm's
 * socket server. write stores a message, updates the unread counter and then broadcasts it in the
 * same shape that messagesOf returns for history. chatAccount decides whether an employee has the
 * chat at all.
 */
import { entity, type Firm, number, reference, text, type Values } from '#server/authoring.ts'
import { users } from '../staff/users.ts'

const MessageType = { visitor: 0, staff: 1, system: 3 }

/**
 * Message times are whole seconds, while Date.now counts milliseconds.
 */
const seconds = () => Math.floor(Date.now() / 1000)

export const conversations = entity({
  path: 'system/chatter/conversations',
  actions: {},
  fields: { name: text(), referer: text(), unread: number() },
  samples: [
    { name: 'ольга сергеевна', referer: 'https://lift.example/uslugi/osvidetelstvovanie', unread: 2 },
    { name: 'тсж берёзовая-роща', referer: 'https://lift.example/kontakty' },
    { name: 'гость-418', unread: 1 },
  ],
})

const sampleMessages: [conversation: number, type: number, minutesAgo: number, content: string][] = [
  [2, MessageType.visitor, 1500, 'Здравствуйте! Когда будут готовы акты по нашим лифтам?'],
  [2, MessageType.system, 1499, 'Мы ответим в течение нескольких минут'],
  [2, MessageType.staff, 1490, 'Добрый день! Акты на утверждении, отправим завтра до обеда.'],
  [2, MessageType.visitor, 1488, 'Спасибо, ждём.'],
  [3, MessageType.visitor, 95, 'Вы работаете в Химках?'],
  [1, MessageType.visitor, 12, 'Добрый день. Нужно периодическое освидетельствование шести лифтов.'],
  [1, MessageType.visitor, 11, 'Сколько это стоит и когда сможете приехать?'],
]

export const messages = entity({
  path: 'system/chatter/messages',
  actions: {},
  fields: {
    conversation: reference(conversations.path),
    type: number(),
    author: reference('system/users'),
    time: number(),
    content: text(),
  },
  // Samples are computed when asked for, so their ages are relative to that moment. Staff messages
  // get author 1, the others 0.
  samples: () =>
    sampleMessages.map(([conversation, type, minutesAgo, content]) => ({
      conversation,
      type,
      content,
      author: Number(type === MessageType.staff),
      time: seconds() - minutesAgo * 60,
    })),
})

/** The socket server of a firm's chat. */
export const chatServers = new WeakMap<Firm, { port: number; broadcast(event: string, data: Values): void }>()

/** Employees get the chat once somebody has opened the visitor's page. */
export const connectChat = (firm: Firm) => firm.writeNote('chat is connected', true)

export function chatAccount(firm: Firm, uid: number) {
  const server = chatServers.get(firm)
  // The chat needs a running server, the note left by connectChat and an existing user; if one is
  // lacking there is no account.
  if (!server || !firm.note('chat is connected') || !firm.table(users).find(uid)) return undefined
  return { id: uid, account_id: 1, pubsub_token: `chat-${uid}`, srv: `127.0.0.1:${server.port}` }
}

function shownMessage(firm: Firm, id: number) {
  // The id must belong to a stored message: callers pass one that was just listed or added.
  const { conversation, type, author, time, content } = firm.table(messages).find(id)!
  // A visitor's message has author 0 and finds no employee, so the conversation's caption serves
  // as the name.
  const employee = firm.table(users).find(author)
  const name = employee
    ? `${employee.fname} ${employee.name}`
    : firm.captionOf(conversations.path, conversation)
  // System messages have no sender.
  const sender = type === MessageType.system ? null : { name, thumbnail: '' }
  return { id, content, created_at: time, message_type: type, conversation_id: conversation, sender }
}

export const messagesOf = (firm: Firm, conversation: number) =>
  firm
    .table(messages)
    .pointingAt('conversation', conversation)
    .map(({ id }) => shownMessage(firm, id))

interface Written {
  conversation: number
  content: string
  /** The employee who answers; none for the visitor. */
  author?: number
  /**
   * The sender's own mark, returned as echo_id in the broadcast; an empty one is left out.
   */
  echo?: string
}

export function write(firm: Firm, { conversation, content, author = 0, echo }: Written): void {
  const type = author ? MessageType.staff : MessageType.visitor
  const { id } = firm.table(messages).add({ conversation, content, author, type, time: seconds() })
  const table = firm.table(conversations)
  // An answer from staff clears the counter, and a visitor's message adds one: 2 unread become 3,
  // or 0 after a reply.
  table.change(conversation, { unread: author ? 0 : (table.find(conversation)?.unread ?? 0) + 1 })
  // Without a socket server the message is still stored, and nothing is broadcast.
  chatServers
    .get(firm)
    ?.broadcast('message.created', { ...shownMessage(firm, id), ...(echo && { echo_id: echo }) })
}
