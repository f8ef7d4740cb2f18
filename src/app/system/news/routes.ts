/*
 * Maps the news addresses to pages loaded on demand; the full list and the list for one tag share
 * a page.
 */
import type { ModuleRoutes } from '#app/module.ts'

const feed = { load: () => import('./page.ts') }

export default {
  pages: {
    '/system/news': feed,
    '/system/news/tag/:tag': feed,
    '/system/news/edit/:id': { load: () => import('./editor.ts') },
  },
  menu: {
    parent: 'system',
    children: [{ name: 'Новости', url: 'news', ico: 'fas fa-newspaper', ac: 'all' }],
  },
} satisfies ModuleRoutes
