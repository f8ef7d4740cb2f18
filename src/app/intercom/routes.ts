import type { ModuleRoutes } from '../module.ts'

export default {
  pages: {
    '/intercom': { load: () => import('../../layout/landing.ts') },
    '/intercom/dispatcher': { load: () => import('./dispatcher/page.ts') },
  },
  menu: {
    parent: 'intercom',
    name: 'Домофоны',
    ico: 'fas fa-calculator',
    children: [
      { name: 'Диспетчерская', url: 'dispatcher', ac: 'intercom/requests/list', ico: 'fas fa-headset fa-fw' },
    ],
  },
} satisfies ModuleRoutes
