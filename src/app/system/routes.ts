/*
 * Maps the section's root and its two error addresses to pages loaded on demand, and adds the menu
 * entry.
 */
import type { ModuleRoutes } from '#app/module.ts'

export const notFound = { load: () => import('./404.ts') }

export default {
  pages: {
    '/system': { load: () => import('#layout/landing.ts') },
    '/404': notFound,
    '/403': { load: () => import('./403.ts') },
  },
  menu: { parent: 'system', name: 'Компания', ico: 'fas fa-business-time', ac: 'all' },
} satisfies ModuleRoutes
