/*
 * Maps the request addresses to pages imported on demand and adds the list to the laboratory's
 * menu. The `:id` patterns must match what `requestPage` and `importPage` build.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/laboratory/list': { load: () => import('./journal.ts') },
    '/laboratory/list/id/:id': { load: () => import('./card.ts') },
    '/laboratory/list/import/:id': { load: () => import('./import/wizard.ts') },
    '/laboratory/KarventCompress': { load: () => import('./merge.ts') },
  },
  menu: {
    parent: 'laboratory',
    children: [{ name: 'Заявки', url: 'list', ac: 'laboratory/requests/list', ico: 'far fa-file-lines' }],
  },
} satisfies ModuleRoutes
