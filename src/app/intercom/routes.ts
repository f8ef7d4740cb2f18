/*
 * Declares the pages of the intercom desk and its menu block. Each page's code is imported only
 * when its `load` runs, so opening one screen does not pull in the rest. The menu reaches pages by
 * text alone: a child's `url` repeats the last segment of a path above, so a renamed path must
 * change in both.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/intercom': { load: () => import('#layout/landing.ts') },
    '/intercom/dispatcher': { load: () => import('./dispatcher/page.ts') },
    '/intercom/addresses': { load: () => import('./served/page.ts') },
    '/intercom/address/:id': { load: () => import('./served/address-page.ts') },
    '/intercom/complaints': { load: () => import('./complaints/page.ts') },
    '/intercom/complaints/:id': { load: () => import('./complaints/card.ts') },
    '/intercom/settings': { load: () => import('./settings/page.ts') },
  },
  menu: {
    parent: 'intercom',
    name: 'Домофоны',
    ico: 'fas fa-calculator',
    children: [
      { name: 'Адреса', url: 'addresses', ac: 'intercom/address/list', ico: 'fas fa-city fa-fw' },
      { name: 'Диспетчерская', url: 'dispatcher', ac: 'intercom/requests/list', ico: 'fas fa-headset fa-fw' },
      { name: 'Жалобы', url: 'complaints', ac: 'intercom/complaints/list', ico: 'far fa-angry fa-fw' },
      { name: 'Настройки', url: 'settings', ac: 'admin', ico: 'fas fa-tools fa-fw' },
    ],
  },
} satisfies ModuleRoutes
