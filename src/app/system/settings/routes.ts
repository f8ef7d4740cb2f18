/*
 * Registers the settings page, imported on demand, and its menu entry under system.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: { '/system/settings': { load: () => import('./page.ts') } },
  menu: { parent: 'system', children: [{ name: 'Конфигурация', url: 'settings', ico: 'fas fa-tools' }] },
} satisfies ModuleRoutes
