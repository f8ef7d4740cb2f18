/*
 * Maps the instrument page and the card with its id to modules imported on demand, and adds a menu
 * entry under 'laboratory'.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/laboratory/measuring': { load: () => import('./page.ts') },
    '/laboratory/measuring/:id': { load: () => import('./card/card.ts') },
  },
  menu: {
    parent: 'laboratory',
    children: [
      {
        name: 'Средства измерения',
        url: 'measuring',
        ac: 'laboratory/measuring/list',
        ico: 'fas fa-microscope',
      },
    ],
  },
} satisfies ModuleRoutes
