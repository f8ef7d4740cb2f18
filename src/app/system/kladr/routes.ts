/*
 * Binds the directory and the card of a single entry to their addresses and adds the menu entry.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/system/kladr': { load: () => import('./directory.ts') },
    '/system/kladr/:id': { load: () => import('./card.ts') },
  },
  menu: { parent: 'system', children: [{ name: 'КЛАДР', url: 'kladr', ico: 'fas fa-city' }] },
} satisfies ModuleRoutes
