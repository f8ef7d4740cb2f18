/*
 * Holds the templates that the chat is drawn with, and the rendering that keeps a reader at the
 * newest message. The templates read threads and keep no state of their own: typing goes into the
 * thread's draft, and sending or loading calls the thread. `renderFollowing` wraps lit-html's
 * `render` and measures the message areas around it.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { repeat } from 'lit-html/directives/repeat.js'
import { assetAddress } from '#lib/config.ts'
import { emptyState, failedState, loadingState } from '#lib/page/states.ts'
import { ago, format } from '#lib/text/dates.ts'
import './chatter.css'
import { icon } from '#lib/text/icon.ts'
import type { Chatter } from './chatter.ts'
import { type Message, MessageType, type Sender, visitorName } from './records.ts'
import type { Thread } from './thread.ts'

/**
 * Uses the thumbnail only when it is an absolute http or https address; null, an empty string or
 * anything else falls back to the stock picture. `no-referrer` keeps this page's address from the
 * picture's host.
 */
function picture(sender?: Sender): TemplateResult {
  const address = sender?.thumbnail ?? ''
  const source = /^https?:\/\//i.test(address) ? address : assetAddress('images/ava.png')
  return html`<img class="chat-picture" src=${source} alt="" referrerpolicy="no-referrer" />`
}

export const unreadMark = (thread: Thread) =>
  thread.isUnread
    ? html`<i class="fas fa-circle fa-2xs text-danger" role="img" title="Не прочитано" aria-label="Не прочитано"></i>`
    : nothing

const notSent = html`${icon('fas fa-triangle-exclamation')} Не отправлено`

/**
 * The order of the checks matters: a failed load is shown only while there is no list, so a later
 * failed update leaves the old list in view. Without an open socket it reports no connection
 * instead of loading, because the list is requested once the socket has been welcomed.
 */
export function conversationList(chat: Chatter, open: (thread: Thread) => void, current?: Thread) {
  if (!chat.list && chat.hasListFailed) return failedState('Не удалось загрузить диалоги', chat.update)
  if (!chat.list) return chat.state === 'open' ? loadingState : emptyState('Нет связи с чатом')
  if (!chat.list.length) return emptyState('Диалогов нет')
  const entry = (thread: Thread) => {
    const { conversation } = thread
    const { meta, timestamp, last_non_activity_message: last } = conversation
    return html`<button type="button" class="dropdown-item chat-entry" aria-current=${thread === current} @click=${() => open(thread)}>
      ${picture(meta?.sender)}
      <span class="chat-lines">
        <b>${visitorName(conversation)}</b>
        ${timestamp ? html`<small>${icon('far fa-clock')} ${ago(Number(timestamp))}</small>` : nothing}
        ${thread.hasFailedAnswer ? html`<span class="text-danger">${notSent}</span>` : html`<span>${last?.content}</span>`}
      </span>
      ${unreadMark(thread)}
    </button>`
  }
  // By conversation, so that the focus stays on its entry when a new message changes the order.
  return repeat(chat.list, ({ id }) => id, entry)
}

/**
 * The visitor's picture and name, with the page they wrote from; an absent or empty address shows
 * as '--'.
 */
export function visitor({ conversation }: Thread): TemplateResult {
  const from = conversation.additional_attributes?.referer || '--'
  return html`${picture(conversation.meta?.sender)}
    <span class="chat-lines"><b>${visitorName(conversation)}</b><small title=${from}>${from}</small></span>`
}

/**
 * Other message types, such as the default 0, have no entry and so get no extra class.
 */
const styles = { [MessageType.staff]: 'staff', [MessageType.system]: 'system' }

/**
 * Server messages carry no `delivery`; they are looked up as 'sent' and show no mark.
 */
const deliveryMarks = {
  sending: html`<span>Отправляется…</span>`,
  sent: nothing,
  failed: html`<span class="text-danger" role="alert">${notSent}</span>`,
}

/**
 * `created_at` is in seconds, so it is multiplied by 1000 for `Date`. lit-html inserts `content`
 * as text, so markup in a message appears as plain characters.
 */
function message_code({ content, created_at, message_type = 0, sender, echo_id, delivery }: Message) {
  const unsigned = message_type === MessageType.system ? html`<i>системное</i>` : nothing
  return html`<div class="message-box-holder ${styles[message_type]}" data-echo=${echo_id ?? nothing} data-delivery=${delivery ?? nothing}>
    ${sender ? html`<div class="message-sender-ava">${picture(sender)}</div>` : nothing}
    <div class="message-box">
      <small>${sender ? html`<b>${sender.name}</b>` : unsigned}</small>
      <p>${content}</p>
      <small>${created_at ? format('d.m.Y H:i', new Date(created_at * 1000)) : nothing} ${deliveryMarks[delivery ?? 'sent']}</small>
    </div>
  </div>`
}

/**
 * A failure is shown even above messages that are already there, with `load` as the retry, while
 * loading and empty appear only when there are none. `load` is an arrow function in the class, so
 * it keeps its `this` when taken out like this.
 */
function historyState({ history, messages, load }: Thread) {
  if (history === 'failed') return failedState('Не удалось загрузить переписку', load)
  if (messages.length) return nothing
  return history === 'loading' ? loadingState : emptyState('Сообщений нет')
}

/** The messages of a conversation and the form for the answer. */
export function correspondence(thread: Thread): TemplateResult {
  // Without `preventDefault` the browser would submit the form itself and leave the page.
  // `thread.send` takes the text from the draft, not from the textarea.
  function send(event: Event) {
    event.preventDefault()
    thread.send()
  }
  // Stores each input in the thread without a redraw, so the text survives when the form is drawn
  // anew elsewhere.
  function keepDraft({ target }: Event) {
    if (target instanceof HTMLTextAreaElement) thread.draft = target.value
  }
  // Plain Enter still starts a new line; Ctrl or Cmd with Enter sends.
  const sendByKeys = (event: KeyboardEvent) => {
    if (event.key === 'Enter' && (event.ctrlKey || event.metaKey)) send(event)
  }
  // `live` compares the draft with what the textarea really holds. If '' was drawn last, 'Да' was
  // typed and sending resets the draft to '', lit-html would otherwise see no change and leave the
  // text standing.
  return html`<div class="chat-messages" role="log" aria-label="Переписка" tabindex="0">
      ${historyState(thread)}${thread.messages.map(message_code)}
    </div>
    <div class="chat-status">${thread.isTyping ? html`печатает ${icon('fas fa-ellipsis fa-fade')}` : nothing}</div>
    <form class="chat-input-form" @submit=${send}>
      <textarea
        class="form-control chat-input"
        aria-label="Сообщение"
        placeholder="Сообщение (Ctrl+Enter)"
        .value=${live(thread.draft)}
        @input=${keepDraft}
        @keydown=${sendByKeys}
      ></textarea>
      <button type="submit" class="btn btn-primary" title="Отправить" aria-label="Отправить">${icon('fas fa-paper-plane')}</button>
    </form>`
}

/** How far below the top of the view the end may lie for the reader to count as following it. */
const followingDistance = (area: Element) => Math.max(400, area.clientHeight + 80)

/** Shows new messages to a reader who is at the end, and leaves alone one who has scrolled up. */
export function renderFollowing(view: unknown, place: HTMLElement): void {
  // Queried anew on each call, since rendering can add or remove message areas.
  const areas = () => [...place.querySelectorAll('.chat-messages')]
  // For a view 500 high the limit is 580: with a content height of 2000, a reader at 1500 is 500
  // from the end and follows, while one at 1400 is 600 away and is left alone.
  const measure = (area: Element) => ({
    height: area.scrollHeight,
    follows: area.scrollHeight - area.scrollTop < followingDistance(area),
  })
  // Must be measured before `render`: afterwards the height includes the new message, and a tall
  // one would make a reader at the end seem to have scrolled up.
  const before = new Map(areas().map((area) => [area, measure(area)]))
  render(view, place)
  for (const area of areas()) {
    // An area that wasn't there before gets height 0 and counts as followed, so a newly opened
    // conversation starts at its end.
    const { height = 0, follows = true } = before.get(area) ?? {}
    // At once: a message that arrived in the middle of a glide would take the reader for one who has scrolled up.
    if (follows && height !== area.scrollHeight)
      area.scrollTo({ top: area.scrollHeight, behavior: 'instant' })
  }
}
