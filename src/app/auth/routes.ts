/*
 * Sends `/auth` on to the sign-in page and loads each screen's code on demand.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/auth': { redirectTo: '/auth/login' },
    '/auth/login': { load: () => import('./login.ts'), forAll: true },
    '/auth/lock': { load: () => import('./lock.ts'), forAll: true },
  },
} satisfies ModuleRoutes
