/*
 * Registers the signing page, whose code is imported on demand, and its menu entry.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: { '/system/eScan': { load: () => import('./page.ts') } },
  menu: {
    parent: 'system',
    children: [{ name: 'ЭлектроПодпись', url: 'eScan', ico: 'fas fa-signature', ac: 'all' }],
  },
} satisfies ModuleRoutes
