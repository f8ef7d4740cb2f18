import { lazy } from '../../lib/lazy.ts'
import type { ModuleRoutes } from '../module.ts'

export default {
  pages: {
    '/maintenance': { load: () => import('../../layout/landing.ts') },
    '/maintenance/dispatcher': { load: () => import('./dispatcher/page.ts') },
  },
  menu: {
    parent: 'maintenance',
    name: 'Обслуживание',
    ico: 'far fa-life-ring',
    children: [
      {
        name: 'Диспетчерская',
        url: 'dispatcher',
        ac: 'maintenance/requests/list',
        ico: 'fas fa-headset fa-fw',
        badge: 'mt_requests',
      },
    ],
  },
  pushes: lazy(() => import('./badge.ts'), 'complaints_info'),
  actions: lazy(() => import('./public.ts'), 'addDispRequest'),
} satisfies ModuleRoutes
