import { lazy } from '#lib/lazy.ts'

/** The dialog of the address directory; it takes an id (0 for a new entry) and an `Opening`. */
export const SysKLADR = lazy(() => import('./dialogs.ts'), 'add')
