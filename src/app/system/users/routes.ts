/*
 * Registers the addresses, the menu entry and the background service of the users section. Each
 * page is imported when its `load` is called, and the softphone depends on a phone port in the
 * user's settings.
 */
import type { ModuleRoutes } from '#app/module.ts'
import { lazy } from '#lib/lazy.ts'

/**
 * Adding and editing share one loader, and differ in whether the address carries an id.
 */
const editor = { load: () => import('./editor/editor.ts') }

export default {
  pages: {
    '/system/users': { load: () => import('./page.ts') },
    '/system/users/id/:id': { load: () => import('./profile/employee-profile.ts') },
    '/system/users/add': editor,
    '/system/users/edit/:id': editor,
    '/system/users/access/:t/:id': { load: () => import('./rights/page.ts') },
    '/system/my': { load: () => import('./profile/own-profile.ts') },
    '/system/sessions': { load: () => import('./profile/sessions-page.ts') },
  },
  menu: { parent: 'system', children: [{ name: 'Сотрудники', url: 'users', ico: 'fas fa-users' }] },
  services: [
    { when: ({ sets }) => sets.user?.phone?.port, ...lazy(() => import('./phone/softphone.ts'), 'start') },
  ],
} satisfies ModuleRoutes
