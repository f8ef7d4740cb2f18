/*
 * Draws the chat's own page: the conversations on one side and the chosen one on the other. The
 * choice is kept in the running chat, not here, so it outlasts a visit to the page. Changes go
 * through `chatChanged`, which makes `draw` render the whole view again.
 */
import { html } from 'lit-html'
import { keyed } from 'lit-html/directives/keyed.js'
import { data, sessionDataLoaded } from '#lib/data/settings.ts'
import type { Page } from '#lib/page/page.ts'
import { iconButton } from '#lib/page/panel.ts'
import { emptyState, loadingState } from '#lib/page/states.ts'
import { type Chatter, runningChat } from './chatter.ts'
import { chatChanged, type Thread } from './thread.ts'
import { conversationList, correspondence, renderFollowing, visitor } from './views.ts'

const goingBack = { hint: 'К списку диалогов', icon: 'fas fa-arrow-left', look: 'btn btn-icon' }

function conversations(chat: Chatter, place: HTMLElement) {
  // Without a thread it goes back to the list. The element to focus is looked up after `tell`,
  // because the redraw is what puts the textarea in place.
  function choose(thread?: Thread) {
    chat.chosen = thread
    thread?.load()
    chatChanged.tell()
    place.querySelector<HTMLElement>(thread ? 'textarea' : '.chat-entry')?.focus()
  }
  const opened = (thread: Thread) => html`<section class="chat-open" aria-label="Диалог">
    <div class="chat-head">${iconButton({ ...goingBack, action: () => choose() })}${visitor(thread)}</div>
    <div class="chat-body">${correspondence(thread)}</div>
  </section>`
  const { chosen } = chat
  // `keyed` builds new elements for another conversation, so the scroll position and focus of the
  // previous one don't carry over.
  return html`<nav class="chat-list" aria-label="Диалоги">${conversationList(chat, choose, chosen)}</nav>
    ${chosen ? keyed(chosen, opened(chosen)) : emptyState('Выберите диалог')}`
}

export default {
  view: () => html`<h2 class="visually-hidden">Чат</h2><div class="chat-page"></div>`,
  enter(visit, page) {
    const place = page.querySelector<HTMLElement>('.chat-page')!
    function draw() {
      const chat = runningChat()
      // An account id without a running chat means that it is still to start; without an id there
      // is nothing to wait for.
      const waiting = data.list.chatter?.id ? loadingState : emptyState('Чат не подключён')
      renderFollowing(chat ? conversations(chat, place) : waiting, place)
    }
    chatChanged.on(draw, visit)
    sessionDataLoaded.on(draw, visit)
    // The boxes are hidden while this page is shown.
    chatChanged.tell()
    // The element goes first, because `isOnChatPage` looks for it in the document and listeners
    // would otherwise still find the chat page.
    visit.onEnd(() => {
      place.remove()
      chatChanged.tell()
    })
  },
} satisfies Page
