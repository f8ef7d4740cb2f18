/*
 * Draws the search box of the frame and the list of hits under it. Typing restarts a timer; when
 * it runs out, the text is posted to the server and the reply is drawn as one column per group of
 * records. The `open` class on the overlay is the single record of whether the search is open, and
 * `show` is the place that changes it. Timers and requests hang on one `Visit`, which is replaced
 * when the session closes.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import '../../assets/styles/frame/search.css'
import { addToFrame } from '#lib/page/frame.ts'
import { userPicture } from '#lib/server/files/picture.ts'
import { post } from '#lib/server/request.ts'
import { sessionClosed } from '#lib/session/session.ts'
import { Visit } from '#lib/visit.ts'
import { focusContent } from '../skip-links.ts'

interface Found {
  id: number | string
  /**
   * A hit without this key is dropped from its column, while one with a null title is kept and
   * drawn with an empty heading.
   */
  title?: string | null
  hint?: string | null
  /** File name of a person's picture. */
  ava?: string
}

/**
 * A kind of record may be absent from the reply, which counts as no hits.
 */
type Results = Partial<Record<string, { items?: Found[] }>>

interface Group {
  /**
   * Name of the group's property in the server's reply.
   */
  key: string
  heading: string
  /** People are shown by their pictures, everything else by an icon. */
  icon?: string
  /**
   * The record's id is appended as it is, so the address has to end with a slash:
   * `#/system/users/id/` and 7 give `#/system/users/id/7`.
   */
  address: string
}

/**
 * The columns are drawn in this order, whatever the order in the reply.
 */
const groups: Group[] = [
  { key: 'addresses', heading: 'Адреса', icon: 'fas fa-home', address: '#/system/kladr/' },
  { key: 'clients', heading: 'Контрагенты', icon: 'fas fa-user-secret', address: '#/system/customers/info/' },
  {
    key: 'contracts',
    heading: 'Договоры',
    icon: 'fas fa-file-invoice-dollar',
    address: '#/system/customers/contract/',
  },
  { key: 'staff', heading: 'Сотрудники', address: '#/system/users/id/' },
  {
    key: 'protocols',
    heading: 'Протоколы',
    icon: 'fas fa-file-contract',
    address: '#/laboratory/protocols/',
  },
  {
    key: 'si',
    heading: 'Средства измерения',
    icon: 'fas fa-balance-scale-right',
    address: '#/laboratory/measuring/',
  },
]

const pauseInTyping = 500
const pauseBeforeOpening = 300
const pauseBeforeEmptying = 800

/** Lasts as long as a session. */
let searching = new Visit()
/**
 * Looked up at each use, because the markup is rendered from the view registered at the end of the
 * module and doesn't exist while these lines run.
 */
const overlay = () => document.getElementById('morphsearch')!
const input = () => overlay().querySelector<HTMLInputElement>('.morphsearch-input')!
const results = () => overlay().querySelector<HTMLElement>('.morphsearch-content')!
const isOpen = () => overlay().classList.contains('open')

/**
 * These cancel the pending timer; until one is set they do nothing, so callers needn't check.
 */
let stopTyping = () => {}
let stopEmptying = () => {}

function show(open: boolean): void {
  // Closing moves the focus out of the overlay, which calls `onLeave` and so this function again.
  // The class is already gone by then, and the nested call ends here.
  if (isOpen() === open) return
  // Reopening within 800 ms keeps the text that was about to be emptied.
  stopEmptying()
  for (const part of [overlay(), overlay().querySelector('#search-results')])
    part?.classList.toggle('open', open)
  document.body.classList.toggle('is-searching', open)
  if (open) return
  // Text typed just before closing is no longer sent.
  stopTyping()
  // The focus is moved only if it is still inside; if the user has already gone elsewhere, it
  // stays there.
  if (overlay().contains(document.activeElement)) focusContent()
  stopEmptying = searching.after(pauseBeforeEmptying, () => {
    input().value = ''
  })
}

function follow(): void {
  stopTyping()
  // The field is read when the timer fires, so the last text counts: keys at 0 and 300 ms lead to
  // one search at 800 ms.
  stopTyping = searching.after(pauseInTyping, () => search(input().value))
}

function onKey(event: KeyboardEvent): void {
  if (!isOpen()) return
  if (event.key === 'Escape') {
    // Escape empties the field at once, while the other ways of closing leave the text for the
    // length of the pause.
    input().value = ''
    show(false)
  } else if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
    // Keeps the arrows from scrolling the page or moving the caret in the field.
    event.preventDefault()
    moveFocus(event.key === 'ArrowDown' ? 1 : -1)
  }
}

/** The arrow keys go round the field and the hits. */
function moveFocus(step: number): void {
  const stops = [input(), ...results().querySelectorAll('a')]
  // With the focus on neither the field nor a hit, `findIndex` gives -1, and counting starts from
  // the field instead.
  const current = Math.max(
    stops.findIndex((stop) => stop.matches(':focus')),
    0,
  )
  // With three hits there are four stops: down from the last is 4 % 4 = 0, the field; up from the
  // field is -1, which `at` reads as the last hit.
  stops.at((current + step) % stops.length)?.focus()
}

/** Tabbing out of the search closes it. */
function onLeave({ relatedTarget }: FocusEvent): void {
  // `relatedTarget` is null when the focus goes to nothing on the page, for example when the user
  // switches windows; the search then stays open.
  if (relatedTarget instanceof Node && !overlay().contains(relatedTarget)) show(false)
}

/** Of several searches only the latest is drawn. */
export async function search(q: string): Promise<void> {
  const found = await searching.latest('search', post<Results>('system/globalsearch', { q }))
  // Empty groups must be filtered out, or the list would always have six entries and the message
  // about no hits would never appear.
  const columns = groups
    .map((group) => column(group, found[group.key]?.items))
    .filter((one) => one !== nothing)
  // An emptied or blank field clears the list without claiming that nothing was found.
  const none = q.trim() ? html`<p class="text-secondary" role="status">Ничего не найдено</p>` : nothing
  render(columns.length ? columns : none, results())
}

function column(group: Group, items: Found[] = []): TemplateResult | typeof nothing {
  const titled = items.filter((item) => 'title' in item)
  if (!titled.length) return nothing
  return html`<section class="dummy-column user-column">
    <h2>${group.heading}</h2>
    ${titled.map((item) => result(group, item))}
  </section>`
}

const result = ({ icon, address }: Group, { id, title, hint, ava }: Found) => html`<a
  class="dummy-media-object row"
  href="${address}${id}"
  @click=${(event: MouseEvent) => open(event, !icon)}
>
  ${
    icon
      ? html`<i class="${icon} fa-2x text-primary" aria-hidden="true"></i>`
      : html`<img src=${userPicture(48, ava)} width="40" alt="" />`
  }
  <span><h3>${title}</h3><h4>${hint}</h4></span>
</a>`

/** Opening a record replaces the history entry; a person's page adds one. */
function open(event: MouseEvent, staysInHistory: boolean): void {
  // With a modifier key the browser handles the link itself, for instance in a new tab, and the
  // search stays open for further hits.
  if (event.ctrlKey || event.metaKey || event.shiftKey) return
  // Read now, because `currentTarget` is null once the event has been dispatched and the timer
  // below runs later.
  const { hash } = event.currentTarget as HTMLAnchorElement
  show(false)
  // The link's own navigation goes ahead and adds the history entry.
  if (staysInHistory) return
  event.preventDefault()
  searching.after(pauseBeforeOpening, () => location.replace(hash))
}

/** A locked window shows nothing of a search. */
sessionClosed.on(() => {
  // Closing comes first, so that the emptying timer it sets belongs to the visit ended on the next
  // line and not to the new one.
  show(false)
  searching.end()
  searching = new Visit()
  render(nothing, results())
  input().value = ''
})

addToFrame({
  place: 'search',
  // The tabindex lets a click on a blank part put the focus on the overlay itself, so Escape and
  // the arrows still reach `onKey`. The content element stays empty in this template because
  // `search` renders into it separately.
  view: () => html`<div id="morphsearch" class="morphsearch" role="search" tabindex="-1" @keydown=${onKey} @focusout=${onLeave}>
    <div id="search-results">
      <i class="fas fa-magnifying-glass" aria-hidden="true"></i>
      <input
        class="morphsearch-input"
        type="search"
        placeholder="Поиск"
        aria-label="Поиск по всей системе"
        autocomplete="off"
        @focus=${() => show(true)}
        @input=${follow}
      />
      <button type="button" class="morphsearch-close" title="Закрыть" aria-label="Закрыть поиск" @click=${() => show(false)}>
        <i class="fas fa-times" aria-hidden="true"></i>
      </button>
    </div>
    <div class="morphsearch-content"></div>
  </div>`,
})
