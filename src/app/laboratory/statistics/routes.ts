/*
 * Registers the statistics page, imported only when `load` is called, and its entry in the
 * laboratory menu.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: { '/laboratory/statistics': { load: () => import('./statistics.ts') } },
  menu: {
    parent: 'laboratory',
    children: [
      { name: 'Статистика', url: 'statistics', ac: 'laboratory/statistics', ico: 'fas fa-chart-pie' },
    ],
  },
} satisfies ModuleRoutes
