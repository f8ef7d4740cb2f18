import type { MenuSection } from '#layout/menu.ts'
import type { ModuleActions } from '#layout/module-actions.ts'
import type { Service } from '#lib/data/services.ts'
import type { Routes } from '#lib/routes.ts'

/**
 * What a `routes.ts` gives at the start. A module may have one in each of its folders. They all load before the
 * sign-in screen, so they name code through `import()` and `lazy` and hold none themselves.
 */
export interface ModuleRoutes {
  pages?: Routes
  /** Sections with one `parent` become one. */
  menu?: MenuSection
  /** Handlers by push command, followed on every page. A page follows its own with `whenPushed`. */
  pushes?: Record<string, (message: never) => unknown>
  services?: Service[]
  /** What the call card and other windows may ask of this module. */
  actions?: Partial<ModuleActions>
}
