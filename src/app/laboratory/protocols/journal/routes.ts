/*
 * Ties the protocols' address to its page, imported only when needed, and adds the entry to the
 * laboratory menu.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: { '/laboratory/protocols': { load: () => import('./page.ts') } },
  menu: {
    parent: 'laboratory',
    children: [
      {
        name: 'Протоколы',
        url: 'protocols',
        ac: 'laboratory/requests/protocols/list',
        badge: 'req_protocols',
        ico: 'fas fa-file-signature',
      },
    ],
  },
} satisfies ModuleRoutes
