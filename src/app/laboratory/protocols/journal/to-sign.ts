/*
 * Leads the user to the protocols that wait for a signature. A button shows their count and
 * follows new indicators; a click marks the visit, applies the signing filter and reloads the
 * list. Once rows have loaded, `selectAndSign` finds the mark, selects them all and starts the
 * signing.
 */
import { html, render } from 'lit-html'
import { type Indicators, indicatorsArrived, lastIndicators } from '#lib/data/informer.ts'
import type { ListFace } from '#lib/grid/screen.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import type { Visit } from '#lib/visit.ts'
import { signAll } from './actions/actions.ts'
import { isToSign, toSign } from './filters.ts'
import type { JournalRow } from './row.ts'

/**
 * A missing or unreadable count becomes 0, and so does a negative one.
 */
export const countToSign = (indicators: Indicators | undefined = lastIndicators()) =>
  Math.max(Number(indicators?.for_sign) || 0, 0)

/** The visits whose journal opens the signing dialog with its next rows. */
export const signsOnceLoaded = new WeakSet<Visit>()

export function selectAndSign(list: ListFace<JournalRow>, visit: Visit): void {
  // `delete` tells whether the visit was marked and removes the mark at once, so it must come
  // first: the mark is used up by a single load, even if the filter is another one or no rows
  // came, and later reloads don't start signing again.
  if (!signsOnceLoaded.delete(visit) || !isToSign(list.filter()) || !list.rows().length) return
  list.deselect()
  list.selectAll()
  signAll(list)
}

/** The button that counts the protocols waiting for the user's signature, and brings them up. */
export function toSignButton(list: ListFace<JournalRow>, journalVisit: Visit): Embeddable {
  function filterList(): void {
    signsOnceLoaded.add(journalVisit)
    list.setFilter(toSign)
    list.reload()
  }

  const button = (count: number) =>
    html`<button type="button" id="ForEtpBtn" class="btn btn-sm btn-warning" title="Протоколов нужно подписать ЭЦП" ?hidden=${!count} @click=${filterList}>
      <i class="fas fa-signature" aria-hidden="true"></i> ${count} шт.
    </button>`

  return {
    id: 'ForEtpBtn',
    view: () => button(countToSign()),
    enter(visit, element) {
      const checkForSign = (indicators?: Indicators) => render(button(countToSign(indicators)), element)
      // New indicators are laid over the last known ones, so a message without `for_sign` keeps
      // the current count.
      indicatorsArrived.on((indicators) => checkForSign({ ...lastIndicators(), ...indicators }), visit)
      // Another window has stored newer counts.
      visit.on(window, 'storage', () => checkForSign())
    },
  }
}
