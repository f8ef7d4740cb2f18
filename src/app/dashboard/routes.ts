/*
 * Leads the root address to the dashboard, imported through its load function.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/': { redirectTo: '/dashboard' },
    '/dashboard': { load: () => import('./dashboard.ts') },
  },
} satisfies ModuleRoutes
