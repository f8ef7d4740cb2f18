import { lazy } from '../../../lib/lazy.ts'

/** The dialogs of the address directory; each takes an id (0 for a new entry) and an `Opening`. */
export const SysKLADR = lazy(() => import('./dialogs.ts'), 'add', 'bigAdd')
