/*
 * Maps three addresses to pages that are imported only when opened, and adds the settings entry to
 * the laboratory's menu.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/laboratory/settings': { load: () => import('./page.ts') },
    '/laboratory/settings/rk-:id': { load: () => import('./regulations/card.ts') },
    '/laboratory/settings/nd/:id': { load: () => import('./documents/card.ts') },
  },
  menu: {
    parent: 'laboratory',
    children: [{ name: 'Настройки', url: 'settings', ac: 'laboratory/settings', ico: 'fas fa-tools' }],
  },
} satisfies ModuleRoutes
