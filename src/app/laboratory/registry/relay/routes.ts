import type { ModuleRoutes } from '../../../module.ts'

export default {
  pages: { '/laboratory/syncfgis': { load: () => import('./page.ts') } },
} satisfies ModuleRoutes
