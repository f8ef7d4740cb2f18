/*
 * Declares the synchronisation page, its menu entry and the header button's service, which depends
 * on the right in `ac`; page and button are imported dynamically.
 */
import type { ModuleRoutes } from '#app/module.ts'
import { lazy } from '#lib/lazy.ts'
import { covers } from '#lib/session/session.ts'

const ac = 'laboratory/fgis/list/protocols'

export default {
  pages: { '/laboratory/SyncFSA': { load: () => import('./page.ts') } },
  menu: {
    parent: 'laboratory',
    children: [{ name: 'Синхронизация', url: 'SyncFSA', ac, badge: 'fgis', ico: 'fas fa-sync fa-fw' }],
  },
  services: [{ when: () => covers(ac), ...lazy(() => import('./header-button.ts'), 'start') }],
} satisfies ModuleRoutes
