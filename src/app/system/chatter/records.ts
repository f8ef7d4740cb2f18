/** The staff member's account on the chat server. */
export interface ChatParameters {
  id?: number
  account_id?: number
  pubsub_token?: string
  /** Host and port of the chat server. */
  srv?: string
}

declare module '#lib/data/settings.ts' {
  interface SessionList {
    chatter?: ChatParameters
  }
}

export interface Sender {
  name?: string | null
  /** The address of a picture. */
  thumbnail?: string | null
}

export const MessageType = { staff: 1, system: 3 }

export interface Message {
  /** Absent in a message written here until the server's copy arrives. */
  id?: number
  content?: string | null
  /** Seconds since 1970. */
  created_at?: number
  message_type?: number
  sender?: Sender | null
  /** Ties a message written here to the server's copy of it. */
  echo_id?: string
  /** Only in a message written here. */
  delivery?: 'sending' | 'sent' | 'failed'
}

export interface Conversation {
  id: number
  unread_count?: number
  /** The last activity, in seconds since 1970. */
  timestamp?: number
  meta?: { sender?: Sender }
  last_non_activity_message?: Message | null
  /** `referer` is the page that the visitor wrote from. */
  additional_attributes?: { referer?: string }
}

export const visitorName = ({ meta }: Conversation): string =>
  String(meta?.sender?.name ?? '')
    .split(/[\s-]+/)
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ')
    .trim()

/** The server's copy takes the place of a message that is already shown; any other message goes last. */
export function withMessage(shown: Message[], message: Message): Message[] {
  const isSame = ({ id, echo_id }: Message) =>
    (id !== undefined && id === message.id) || (Boolean(echo_id) && echo_id === message.echo_id)
  const place = shown.findIndex(isSame)
  if (place < 0) return [...shown, message]
  return shown.flatMap((one, index) => (index === place ? [message] : isSame(one) ? [] : [one]))
}

/** Puts loaded messages among those that are shown, each once. */
export function withHistory(shown: Message[], history: Message[]): Message[] {
  const missed = history.filter(({ id }) => !shown.some((one) => one.id === id))
  // A message that was sent while the socket was down got no `echo_id` back, and is recognised by its text.
  const isLoaded = ({ id, content, delivery }: Message) =>
    delivery === 'sent'
      ? missed.some((one) => one.message_type === MessageType.staff && one.content === content)
      : id !== undefined && history.some((one) => one.id === id)
  const others = shown.filter((message) => !isLoaded(message))
  const isOlder = ({ id }: Message) => Number(id) < Number(history[0]?.id)
  return [...others.filter(isOlder), ...history, ...others.filter((message) => !isOlder(message))]
}
