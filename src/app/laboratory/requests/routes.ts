import type { ModuleRoutes } from '../../module.ts'

export default {
  pages: {
    '/laboratory/list': { load: () => import('./journal.ts') },
  },
  menu: {
    parent: 'laboratory',
    children: [{ name: 'Заявки', url: 'list', ac: 'laboratory/requests/list', ico: 'far fa-file-lines' }],
  },
} satisfies ModuleRoutes
