/*
 * Registers the laboratory's landing page and menu entry, and puts off loading `counters.ts` for
 * the two pushes.
 */
import type { ModuleRoutes } from '#app/module.ts'
import { lazy } from '#lib/lazy.ts'

export default {
  pages: { '/laboratory': { load: () => import('#layout/landing.ts') } },
  menu: { parent: 'laboratory', name: 'Лаборатория', ico: 'fas fa-flask' },
  pushes: lazy(() => import('./counters.ts'), 'ProtForSign', 'NullPlan'),
} satisfies ModuleRoutes
