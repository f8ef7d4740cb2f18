/*
 * Routes two public addresses, each carrying a code, to lazily loaded pages.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/gi/pr/:qr': { load: () => import('./protocol.ts'), forAll: true },
    '/gi/si/:qr': { load: () => import('./instrument.ts'), forAll: true },
  },
} satisfies ModuleRoutes
