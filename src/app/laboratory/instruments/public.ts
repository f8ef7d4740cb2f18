/*
 * Exports the inventory number helper and a lazily imported handover dialog.
 */
import { lazy } from '#lib/lazy.ts'

export { inventoryNumber } from '../settings/flags.ts'

export const instrumentDialogs = lazy(() => import('./issues/handover.ts'), 'handOver')
