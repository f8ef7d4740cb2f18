/*
 * Builds the grid of an inbox from a short description and draws the address and lift facts that
 * both inbox dialogs show. `inbox` adds what the inboxes have in common: newest first, opening by
 * id and a button for showing handled rows. That button works on a stored preference, which is
 * read afresh both when data is requested and when a pushed row arrives.
 */
import { html } from 'lit-html'
import { addressLink, liftLink } from '#app/desks/links.ts'
import type { Code } from '#lib/data/codes.ts'
import { showAllButton } from '#lib/grid/list/show-all.ts'
import { type GridScreen, gridScreen } from '#lib/grid/screen.ts'
import { preference } from '#lib/preference.ts'
import type { Row } from '#lib/server/request.ts'

export const waiting: Code = { label: 'Ожидает', icon: 'fas fa-hourglass-half', color: 'text-warning' }

interface Inbox<R extends Row> extends Pick<GridScreen<R>, 'id' | 'path' | 'columns' | 'add'> {
  /** The commands that push a new and a changed row. */
  pushes: { add: string; edit: string }
  /**
   * Applied to pushed rows: a handled one leaves the list unless history is shown. For loaded rows
   * the server gets `allRequests` instead.
   */
  isHandled(row: R): boolean
  /** The stored flag and the button that keep handled rows in the list. */
  history: { flag: string; button: string; hint: string }
  open(id: number | string): unknown
}

/** A list of what waits for the dispatcher. */
export function inbox<R extends Row>({ pushes, isHandled, history, open, ...screen }: Inbox<R>) {
  const showsAll = preference(history.flag, 'browser', 0)
  return gridScreen<R>({
    ...screen,
    data: () => (showsAll.get() ? { allRequests: 1 } : {}),
    sort: { id: 'desc' },
    // A row without a positive id does not open.
    open: ({ id }) => Number(id) > 0 && open(id),
    menu: () => [],
    buttons: () => [showAllButton(showsAll, { id: history.button, name: history.hint, place: 'right' })],
    live: { ...pushes, gone: (row) => isHandled(row) && !showsAll.get() },
  })
}

/** Where an appeal or a reply belongs. */
export interface InboxPlace {
  address?: { id: number; name?: string }
  elevator?: { id: number; front?: number | string; type?: string; capacity?: number }
}

const addressName = (address: InboxPlace['address']) =>
  address?.id ? html`<a href=${addressLink('maintenance', address.id)}>${address.name}</a>` : address?.name

/**
 * Front 2, type "A" and capacity 400 give "2) A (400кг.)"; without an id there is a dash and no
 * link.
 */
function liftName(lift: InboxPlace['elevator']) {
  if (!lift?.id) return '–'
  return html`<a href=${liftLink(lift.id)}>${lift.front}) ${lift.type} (${lift.capacity}кг.)</a>`
}

export const placeFacts = ({ address, elevator }: InboxPlace) =>
  html`<dt>Адрес</dt>
    <dd><b data-address="name">${addressName(address)}</b></dd>
    <dt>Лифт</dt>
    <dd data-elevator="name">${liftName(elevator)}</dd>`
