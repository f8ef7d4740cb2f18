import { outside } from '#lib/config.ts'
import { toast } from '#lib/dialog/notice.ts'
import { chatAddress } from '#lib/server/address.ts'
import { holds } from '#lib/unsaved.ts'
import type { Visit } from '#lib/visit.ts'
import { type ChatEvent, readFrame, subscription } from './frames.ts'
import { type ChatParameters, type Conversation, visitorName } from './records.ts'
import { api, chatChanged, Thread } from './thread.ts'

const reconnectDelay = 2000

/** One staff member's conversations, kept current by the chat server's socket. */
class Chatter {
  params: ChatParameters
  state: 'closed' | 'open' | 'failed' = 'closed'
  /** The latest conversations; absent until they have loaded. */
  list?: Thread[]
  hasListFailed = false
  /** The conversations that have a box at the foot of the screen, and whether it is minimised. */
  readonly boxes = new Map<Thread, boolean>()
  /** How many boxes fit side by side. */
  room = 1
  /** The conversation that the chat's own page shows. */
  chosen?: Thread
  readonly #threads = new Map<number, Thread>()
  #session?: Visit
  /** The socket was closed for a while, so messages may be missing. */
  #mayHaveMissed = false

  constructor(params: ChatParameters) {
    this.params = params
  }

  get isRunning(): boolean {
    return Boolean(this.#session?.alive)
  }

  /** The older boxes, for which there is no room. */
  get crowdedOut(): Thread[] {
    return [...this.boxes.keys()].slice(0, -this.room)
  }

  get hasUnsentAnswer(): boolean {
    return (
      this.#opened.some(({ draft }) => draft.trim()) ||
      [...this.#threads.values()].some((thread) => thread.isSending || thread.hasFailedAnswer)
    )
  }

  get #opened(): Thread[] {
    return [...this.#threads.values()].filter((thread) => this.boxes.has(thread) || thread === this.chosen)
  }

  connection(session: Visit): void {
    this.#session = session
    this.state = 'closed'
    const socket = new WebSocket(chatAddress(this.params.srv || outside('chatServer')))
    const close = () => socket.close()
    session.signal.addEventListener('abort', close)
    session.on(socket, 'open', () => this.#show('open'))
    session.on(socket, 'error', () => this.#show('failed'))
    socket.onmessage = ({ data }) => this.#cmd(readFrame(String(data)), socket)
    session.on(socket, 'close', () => {
      session.signal.removeEventListener('abort', close)
      this.#show('closed')
      session.after(reconnectDelay, () => this.connection(session))
    })
    chatChanged.tell()
  }

  update = async (): Promise<void> => {
    const request = api<{ data?: { payload?: Conversation[] } }>({ api: 'widget' }, () => {
      this.hasListFailed = true
    })
    const reply = await this.#session?.latest('chat list', request)
    if (!reply) return
    this.hasListFailed = false
    this.list = (reply.data?.payload ?? []).map((conversation) => {
      const thread = this.#thread(Number(conversation.id))
      thread.conversation = conversation
      return thread
    })
    if (this.#mayHaveMissed) for (const thread of this.#opened) thread.load()
    this.#mayHaveMissed = false
    chatChanged.tell()
  }

  #cmd(event: ChatEvent | undefined, socket: WebSocket): void {
    if (!event) return
    if (event.kind === 'welcome') {
      socket.send(subscription(this.params))
      this.#mayHaveMissed = true
      for (const thread of this.#threads.values()) thread.isTyping = false
      this.update()
      return
    }
    const thread = this.#thread(event.conversationId)
    if (event.kind === 'typing') thread.isTyping = event.isTyping
    else {
      thread.receive(event.message)
      if (!this.#isInSight(thread)) this.update()
    }
    chatChanged.tell()
  }

  /** What has been loaded and in sight counts as read. */
  markRead(): void {
    for (const thread of this.#opened)
      if (thread.history === 'loaded' && this.#isInSight(thread))
        thread.seen = thread.messages.findLast(({ id }) => id)?.id ?? 0
  }

  #tellOfFailedAnswer = (thread: Thread): void => {
    if (this.isRunning && !this.#isInSight(thread))
      toast('error', visitorName(thread.conversation), 'Сообщение в чат не отправлено')
  }

  #isInSight(thread: Thread): boolean {
    if (isOnChatPage()) return this.chosen === thread
    return this.boxes.get(thread) === false && !this.crowdedOut.includes(thread)
  }

  #thread(id: number): Thread {
    const thread = this.#threads.get(id) ?? new Thread({ id }, this.#tellOfFailedAnswer)
    this.#threads.set(id, thread)
    return thread
  }

  #show(state: Chatter['state']): void {
    this.state = state
    chatChanged.tell()
  }
}

export type { Chatter }

export const isOnChatPage = () => document.querySelector('.chat-page') !== null

let chatter: Chatter | undefined

export const runningChat = () => (chatter?.isRunning ? chatter : undefined)

// Listens before whatever draws the chat, because that is loaded later.
chatChanged.on(() => chatter?.markRead())

/** After the lock screen the same user finds the boxes and the unsent answers as they were. */
export function init(params: ChatParameters, session: Visit): void {
  if (chatter && chatter.params.id === params.id) chatter.params = params
  else chatter = new Chatter(params)
  session.onEnd(() => chatChanged.tell())
  holds(session, () => Boolean(chatter?.hasUnsentAnswer), 'work')
  chatter.connection(session)
}
