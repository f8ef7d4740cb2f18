import { outside } from '../../../lib/config.ts'
import { chatAddress } from '../../../lib/server/address.ts'
import type { Visit } from '../../../lib/visit.ts'
import { type ChatEvent, readFrame, subscription } from './frames.ts'
import type { ChatParameters, Conversation } from './records.ts'
import { api, chatChanged, Thread } from './thread.ts'

const reconnectDelay = 2000

/** One staff member's conversations, kept current by the chat server's socket. */
class Chatter {
  readonly params: ChatParameters
  state: 'closed' | 'open' | 'failed' = 'closed'
  /** The latest conversations; absent until they have loaded. */
  list?: Thread[]
  hasListFailed = false
  /** The conversations that have a box at the foot of the screen, and whether it is minimised. */
  readonly boxes = new Map<Thread, boolean>()
  /** The conversation that the chat's own page shows. */
  chosen?: Thread
  readonly #threads = new Map<number, Thread>()
  #session?: Visit

  constructor(params: ChatParameters) {
    this.params = params
  }

  get isRunning(): boolean {
    return Boolean(this.#session?.alive)
  }

  get hasUnsentAnswer(): boolean {
    return [...this.boxes.keys(), this.chosen].some((thread) => thread?.draft.trim())
  }

  connection(session: Visit): void {
    this.#session = session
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
    for (const thread of [...this.boxes.keys(), this.chosen]) thread?.load()
    chatChanged.tell()
  }

  #cmd(event: ChatEvent | undefined, socket: WebSocket): void {
    if (!event) return
    if (event.kind === 'welcome') {
      socket.send(subscription(this.params))
      this.#forgetWhatWentStale()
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

  /** Messages written while there was no socket have to be loaded. */
  #forgetWhatWentStale(): void {
    for (const thread of this.#threads.values()) {
      thread.isTyping = false
      thread.history = 'missing'
    }
  }

  #isInSight(thread: Thread): boolean {
    return isOnChatPage() ? this.chosen === thread : this.boxes.get(thread) === false
  }

  #thread(id: number): Thread {
    const thread = this.#threads.get(id) ?? new Thread({ id })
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

/** After the lock screen the same user finds the boxes and the unsent answers as they were. */
export function init(params: ChatParameters, session: Visit): void {
  if (chatter && chatter.params.id === params.id) Object.assign(chatter.params, params)
  else chatter = new Chatter(params)
  session.onEnd(() => chatChanged.tell())
  session.on(window, 'beforeunload', (event) => chatter?.hasUnsentAnswer && event.preventDefault())
  chatter.connection(session)
}
