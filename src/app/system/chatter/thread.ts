import type { Fields } from '#lib/server/fields.ts'
import { userPicture } from '#lib/server/files/picture.ts'
import { isSessionEnd, post } from '#lib/server/request.ts'
import { session } from '#lib/session/session.ts'
import { signal } from '#lib/signal.ts'
import { randomText } from '#lib/text/random.ts'
import { type Conversation, type Message, MessageType, withHistory, withMessage } from './records.ts'

/** Whatever shows the chat is drawn again. */
export const chatChanged = signal()

/** Returns undefined for a failure, which the chat shows in place of a message over somebody's work. */
export async function api<T>(fields: Fields, failed: () => void): Promise<T | undefined> {
  try {
    return await post<T>('system/chatter', fields, { isChange: fields.api === 'send' })
  } catch (failure) {
    failed()
    chatChanged.tell()
    if (isSessionEnd(failure)) throw failure
    console.warn(failure)
    return undefined
  }
}

/** The messages of one conversation, and the answer that is being written. */
export class Thread {
  conversation: Conversation
  messages: Message[] = []
  history?: 'loading' | 'loaded' | 'failed'
  /** The id of the last message that was in sight. */
  seen = 0
  isTyping = false
  draft = ''
  readonly #sendFailed: (thread: Thread) => void

  constructor(conversation: Conversation, sendFailed: (thread: Thread) => void) {
    this.conversation = conversation
    this.#sendFailed = sendFailed
  }

  get id(): number {
    return Number(this.conversation.id)
  }

  get isUnread(): boolean {
    const { unread_count, last_non_activity_message: last } = this.conversation
    return Number(unread_count) > 0 && Number(last?.id) > this.seen
  }

  get isSending(): boolean {
    return this.messages.some(({ delivery }) => delivery === 'sending')
  }

  /** The last answer has failed, and its text waits to be sent again. */
  get hasFailedAnswer(): boolean {
    const lastAnswer = this.messages.findLast(({ message_type }) => message_type === MessageType.staff)
    return lastAnswer?.delivery === 'failed' && this.draft.trim() !== ''
  }

  /** Loads the conversation up to its last known message; what is shown already stays. */
  load = async (): Promise<void> => {
    const last = this.conversation.last_non_activity_message
    if (!last?.id) return
    this.history = 'loading'
    chatChanged.tell()
    const reply = await api<{ payload?: Message[] }>({ api: 'messages', id: this.id, mess: last.id }, () => {
      this.history = 'failed'
    })
    if (!reply) return
    this.messages = withHistory(this.messages, withMessage(reply.payload ?? [], last))
    this.history = 'loaded'
    chatChanged.tell()
  }

  receive(message: Message): void {
    const own = this.messages.find(({ echo_id }) => echo_id && echo_id === message.echo_id)
    // It has arrived after all, so the text that was given back must not be sent twice.
    if (own?.delivery === 'failed') this.draft = withoutGivenBack(this.draft, own.content ?? '')
    this.messages = withMessage(this.messages, message)
    if (message.message_type !== MessageType.staff) this.isTyping = false
  }

  async send(): Promise<void> {
    const text = this.draft
    if (!text.trim()) return
    const message = ownMessage(text)
    this.messages = [...this.messages, message]
    this.draft = ''
    chatChanged.tell()
    const fields = { api: 'send', message: text, id: this.id, echo: message.echo_id }
    if (!(await api(fields, () => this.#giveBack(message)))) return
    message.delivery = 'sent'
    chatChanged.tell()
  }

  #giveBack(message: Message): void {
    // The server's copy has replaced it, so it was delivered and only the reply got lost.
    if (!this.messages.includes(message)) return
    message.delivery = 'failed'
    this.draft = [message.content, this.draft].filter(Boolean).join('\n')
    this.#sendFailed(this)
  }
}

const withoutGivenBack = (draft: string, text: string) =>
  `${draft}\n`.startsWith(`${text}\n`) ? draft.slice(text.length + 1) : draft

function ownMessage(content: string): Message {
  const { fname, name, ava } = session.user
  return {
    content,
    created_at: Date.now() / 1000,
    message_type: MessageType.staff,
    sender: { name: `${fname} ${name}`, thumbnail: ava === 'ava.png' ? '' : userPicture(80, ava) },
    echo_id: randomText(12, '0123456789abcdef'),
    delivery: 'sending',
  }
}
