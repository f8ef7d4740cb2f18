import type { MenuSection } from '../layout/menu.ts'
import type { Routes } from '../lib/routes.ts'

/** What a module's `routes.ts` gives at the start: its pages and its section of the menu. */
export interface ModuleRoutes {
  pages: Routes
  menu?: MenuSection
}
