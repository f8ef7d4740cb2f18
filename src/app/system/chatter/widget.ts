/*
 * Draws the chat outside its own page: a counter with a dropdown in the page frame, and a dock of
 * small chat boxes inside the main content. Both are drawn from the one running `Chatter`. The
 * handlers change its `boxes` or `chosen` and then call `chatChanged.tell()`; the listener near
 * the end redraws the frame and the dock, so a change without that call stays unseen until the
 * next one. `start` attaches the dock and starts the chat.
 */
import { html, nothing } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { data } from '#lib/data/settings.ts'
import { addToFrame, redrawFrame } from '#lib/page/frame.ts'
import { iconButton } from '#lib/page/panel.ts'
import { icon } from '#lib/text/icon.ts'
import type { Visit } from '#lib/visit.ts'
import { opensOnHover } from '#lib/widgets/dropdown.ts'
import { type Chatter, init, isOnChatPage, runningChat } from './chatter.ts'
import { visitorName } from './records.ts'
import { chatChanged, type Thread } from './thread.ts'
import { conversationList, correspondence, renderFollowing, unreadMark, visitor } from './views.ts'

const fadeTime = 300

/** The narrowest box that still reads well, with the gap beside it. */
const boxWidth = 300

/**
 * The keys are the values of `chat.state`, which picks the counter's title.
 */
const labels = { open: 'Чат', closed: 'Чат: нет связи', failed: 'Чат: ошибка соединения' }

const dock = Object.assign(document.createElement('div'), { id: 'chatter-mini' })

/**
 * Gives null while the thread has no box in the dock, so callers use `?.`.
 */
const boxOf = ({ id }: Thread) => dock.querySelector(`.chatbox[data-uid="${id}"]`)

function open(chat: Chatter, thread: Thread): void {
  // Has to be read before the delete below, after which `has` would be false for an open box too
  // and its thread would load again. On the chat page it is true on each call.
  const isNew = isOnChatPage() || !chat.boxes.has(thread)
  if (isOnChatPage()) chat.chosen = thread
  else {
    // Added again, so that it comes last and shows its latest messages.
    chat.boxes.delete(thread)
    chatChanged.tell()
    // Setting a key that is still present would keep its old place in the order, hence the delete
    // before it. `false` means not minimised.
    chat.boxes.set(thread, false)
  }
  if (isNew) thread.load()
  chatChanged.tell()
  boxOf(thread)?.querySelector('textarea')?.focus()
}

function topBarItem(chat: Chatter) {
  // Undefined until there is a list. Like a count of 0, that leaves the badge empty, the label
  // without a number and "нет" in the summary.
  const unread = chat.list?.filter(({ isUnread }) => isUnread).length
  const label = labels[chat.state]
  return html`<div class="dropdown" id="chatter-new" data-state=${chat.state} @pointerenter=${opensOnHover}>
    <button
      type="button"
      class="btn btn-icon"
      data-toggle="dropdown"
      aria-expanded="false"
      title=${label}
      aria-label=${unread ? `${label}, непрочитанных: ${unread}` : label}
    >
      ${icon('fas fa-comments')}<span class="badge text-bg-danger">${unread || nothing}</span>
    </button>
    <div class="dropdown-menu">
      <p class="chat-summary">У вас <b>${unread || 'нет'}</b> новых сообщений</p>
      <div class="chat-list">${conversationList(chat, (thread) => open(chat, thread))}</div>
      <a class="dropdown-item text-center" href="#/system/chatter">Открыть Chatter</a>
    </div>
  </div>`
}

const restoring = { hint: 'Развернуть', icon: 'fas fa-chevron-up' }
const minimising = { hint: 'Свернуть', icon: 'fas fa-minus' }

function chatBox({ boxes, crowdedOut }: Chatter, thread: Thread, isMinimised: boolean) {
  function toggle() {
    // Negates the state this draw was made with. The key is present already, so the box keeps its
    // place in the row, unlike in `open`.
    boxes.set(thread, !isMinimised)
    chatChanged.tell()
  }
  function close() {
    const box = boxOf(thread)
    // The entry stays in `boxes` until the fade ends, since deleting it at once would let a redraw
    // remove the box in the middle of the animation.
    box?.animate({ opacity: 0 }, fadeTime).addEventListener('finish', () => {
      // Otherwise it was opened again meanwhile.
      if (box.isConnected) boxes.delete(thread)
      chatChanged.tell()
    })
  }
  return html`<section
    class="chatbox ${isMinimised ? 'chatbox-min' : ''}"
    data-uid=${thread.id}
    ?hidden=${crowdedOut.includes(thread)}
    aria-label="Чат: ${visitorName(thread.conversation)}"
  >
    <div class="chat-head">
      ${visitor(thread)}
      ${iconButton({ ...(isMinimised ? restoring : minimising), look: 'btn btn-icon', action: toggle })}
      ${iconButton({ hint: 'Закрыть', icon: 'fas fa-xmark', look: 'btn btn-icon', action: close })}
    </div>
    <div class="chat-body" ?inert=${isMinimised}>${correspondence(thread)}</div>
  </section>`
}

const boxButton = (chat: Chatter, thread: Thread) =>
  html`<button type="button" class="btn btn-sm btn-secondary" @click=${() => open(chat, thread)}>
    ${icon('fas fa-comment')}<span class="text-truncate">${visitorName(thread.conversation) || 'Диалог'}</span>${unreadMark(thread)}
  </button>`

function chatBoxes(chat: Chatter) {
  // How many boxes fit: a dock 1000 pixels wide gives floor(3.33) = 3, and one narrower than 300
  // still gives 1. It is set before `crowdedOut` is read below.
  chat.room = Math.max(1, Math.floor(dock.clientWidth / boxWidth))
  const boxes = repeat(
    chat.boxes,
    ([thread]) => thread,
    ([thread, isMinimised]) => chatBox(chat, thread, isMinimised),
  )
  return html`<div class="chat-crowded-out">${chat.crowdedOut.map((thread) => boxButton(chat, thread))}</div>
    <div class="chat-boxes">${boxes}</div>`
}

addToFrame({
  place: 'counters',
  order: 100,
  view() {
    const chat = runningChat()
    return chat ? topBarItem(chat) : nothing
  },
})

chatChanged.on(() => {
  const chat = runningChat()
  redrawFrame()
  // On the chat page the dock is drawn empty, but `chat.boxes` is left as it is, so the boxes can
  // be drawn again after leaving.
  renderFollowing(chat && !isOnChatPage() ? chatBoxes(chat) : nothing, dock)
})

// In the next frame, because drawing changes the size that is observed.
new ResizeObserver(() => requestAnimationFrame(() => chatChanged.tell())).observe(dock)

export function start(session: Visit): void {
  // Without the chatter setting or a live session nothing starts, and the dock stays out of the
  // document.
  if (!data.list.chatter || !session.alive) return
  document.querySelector('.main-content')?.append(dock)
  init(data.list.chatter, session)
}
