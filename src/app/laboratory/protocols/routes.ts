/*
 * Maps the protocol address to its page, imported on demand.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: { '/laboratory/protocols/:id': { load: () => import('./page/page.ts') } },
} satisfies ModuleRoutes
