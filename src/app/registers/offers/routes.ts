/*
 * Maps the list and single-offer addresses to pages imported on demand.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/registers/offers': { load: () => import('./list.ts') },
    '/registers/offers/:id': { load: () => import('./page.ts') },
  },
} satisfies ModuleRoutes
