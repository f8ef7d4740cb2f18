/*
 * Registers the task list and the planning map, each imported when its `load` is called. Only the
 * list has a menu entry.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/laboratory/tasks': { load: () => import('./tasks.ts') },
    '/laboratory/map': { load: () => import('./planning-map.ts') },
  },
  menu: {
    parent: 'laboratory',
    children: [
      {
        name: 'Задания',
        url: 'tasks',
        ac: 'laboratory/requests/tasks/list',
        badge: 'req_task',
        ico: 'fas fa-list-check',
      },
    ],
  },
} satisfies ModuleRoutes
