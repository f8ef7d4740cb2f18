/*
 * Maps the page's address to a loader that imports it on demand.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: { '/laboratory/syncfgis': { load: () => import('./page.ts') } },
} satisfies ModuleRoutes
