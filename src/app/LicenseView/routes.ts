/*
 * Declares the pages and the menu of the back office and exports them only where `isServerIn`
 * accepts the server for `backOfficeServers`. A page's code is imported when its `load` function
 * is called, not together with this module.
 */
import type { ModuleRoutes } from '#app/module.ts'
import { isServerIn } from '#lib/config.ts'

/** The maker's own back office; only the servers named in the configuration have it. */
const backOffice: ModuleRoutes = {
  pages: {
    '/LicenseView': { load: () => import('#layout/landing.ts') },
    '/LicenseView/invitation': { load: () => import('./invitations.ts') },
    '/LicenseView/site_users': { load: () => import('./site-users.ts') },
    '/LicenseView/feedback': { load: () => import('./feedback.ts') },
  },
  menu: {
    parent: 'LicenseView',
    name: 'Бэк-офис',
    ico: 'fas fa-award',
    children: [
      { name: 'Приглашения', url: 'invitation', ico: 'fas fa-paper-plane', ac: 'LicenseView/invitation' },
      {
        name: 'Пользователи',
        url: 'site_users',
        ico: 'fas fa-users',
        ac: 'LicenseView/site_users',
        badge: 'lic_users',
      },
      {
        name: 'Обратная связь',
        url: 'feedback',
        ico: 'fas fa-handshake',
        ac: 'LicenseView/feedback',
        badge: 'lic_feedback',
      },
    ],
  },
}

/**
 * Decided once, when the module is first evaluated; elsewhere the empty object adds neither pages
 * nor menu.
 */
export default isServerIn('backOfficeServers') ? backOffice : {}
