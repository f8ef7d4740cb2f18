import { lazy } from '#lib/lazy.ts'
import { loadedLater } from '#lib/page/embed.ts'

const { journalAt } = lazy(() => import('./journal.ts'), 'journalAt')

/** The journal of the protocols at one address, for a `listTab`. */
export const protocolsAtAddress = (address: number) => loadedLater('ProtocolsList', () => journalAt(address))
