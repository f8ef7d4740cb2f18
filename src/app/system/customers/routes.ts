/*
 * Maps three addresses to page modules, each imported dynamically when its `load` is called, and
 * adds the section's entry to the `system` menu.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/system/customers': { load: () => import('./page.ts') },
    '/system/customers/info/:id': { load: () => import('./counterparties/card.ts') },
    '/system/customers/contract/:id': { load: () => import('./contracts/card/card.ts') },
  },
  menu: {
    parent: 'system',
    children: [{ name: 'Контрагенты', url: 'customers', ico: 'fas fa-briefcase', ac: 'customers/list' }],
  },
} satisfies ModuleRoutes
