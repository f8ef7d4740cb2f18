/*
 * Connects the maintenance section to the application: its pages by path, its menu with access
 * rights and badges, the handlers of server pushes, and the actions other modules can call. Pages,
 * push handlers and actions are given as functions that import their code, so listing them here
 * does not load it.
 */
import type { ModuleRoutes } from '#app/module.ts'
import { lazy } from '#lib/lazy.ts'

/**
 * `address` and `addresses` open the same page, while the path with an `:id` opens a single
 * address. Names passed to `lazy` must match exports of the imported module. The push handlers
 * come from two modules, so two `lazy` results are spread into one object.
 */
export default {
  pages: {
    '/maintenance': { load: () => import('#layout/landing.ts') },
    '/maintenance/dispatcher': { load: () => import('./dispatcher/page.ts') },
    '/maintenance/address': { load: () => import('./served/page.ts') },
    '/maintenance/addresses': { load: () => import('./served/page.ts') },
    '/maintenance/address/:id': { load: () => import('./served/address-page.ts') },
    '/maintenance/address/:id/elevators/add': {
      // The other entries hand over a module with a default export. This page is a named export of
      // the address page's module, so it is wrapped to look like one.
      load: async () => ({ default: (await import('./served/address-page.ts')).liftsPage }),
    },
    '/maintenance/elevator/:id': { load: () => import('./served/lift-page.ts') },
    '/maintenance/contract/:cid/:action/:aid/:to': { load: () => import('./contract/page.ts') },
    '/maintenance/complaints': { load: () => import('./complaints/page.ts') },
    '/maintenance/complaints/:id': { load: () => import('./complaints/card.ts') },
    '/maintenance/reports': { load: () => import('./reports/page.ts') },
    '/maintenance/settings': { load: () => import('./settings/page.ts') },
  },
  menu: {
    parent: 'maintenance',
    name: 'Обслуживание',
    ico: 'far fa-life-ring',
    children: [
      { name: 'Адреса', url: 'address', ac: 'maintenance/address/list', ico: 'fas fa-city fa-fw' },
      {
        name: 'Диспетчерская',
        url: 'dispatcher',
        ac: 'maintenance/requests/list',
        ico: 'fas fa-headset fa-fw',
        badge: 'mt_requests',
      },
      {
        name: 'Жалобы',
        url: 'complaints',
        ac: 'maintenance/complaints/list',
        ico: 'far fa-angry fa-fw',
        badge: 'mt_complaints',
      },
      { name: 'Отчеты', url: 'reports', ac: 'maintenance/reports', ico: 'fas fa-chart-bar fa-fw' },
      { name: 'Настройки', url: 'settings', ac: 'admin', ico: 'fas fa-tools fa-fw' },
    ],
  },
  pushes: {
    ...lazy(() => import('./badge.ts'), 'complaints_info'),
    ...lazy(() => import('./dispatcher/live/counters.ts'), 'dispatcher_info', 'dispatcher_edit'),
  },
  actions: lazy(() => import('./public.ts'), 'addDispRequest', 'addComplaint'),
} satisfies ModuleRoutes
