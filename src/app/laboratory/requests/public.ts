import { lazy } from '#lib/lazy.ts'
import { loadedLater } from '#lib/page/embed.ts'

export const { addRequest } = lazy(() => import('./editor.ts'), 'addRequest')

const { journalOf } = lazy(() => import('./journal.ts'), 'journalOf')
const { liftsAt } = lazy(() => import('./lifts.ts'), 'liftsAt')

/** The journal of one counterparty's requests, for a `listTab` or `card.embed`. */
export const requestsOfCounterparty = (cid: number) => loadedLater('TTabRequests', () => journalOf(cid))

/** The lifts of all requests at one address. */
export const liftsAtAddress = (address: number) => loadedLater('LeftRequests', () => liftsAt(address))
