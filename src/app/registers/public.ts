/*
 * Offers `edit` from `myTime.ts` through `lazy`, behind a dynamic import.
 */
import { lazy } from '#lib/lazy.ts'

export const sysRegMyTimeMod = lazy(() => import('./myTime.ts'), 'edit')
