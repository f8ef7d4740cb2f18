import type { ModuleRoutes } from '../module.ts'

export const notFound = { load: () => import('./404.ts'), forAll: true }

export default {
  pages: {
    '/404': notFound,
    '/403': { load: () => import('./403.ts'), forAll: true },
  },
} satisfies ModuleRoutes
