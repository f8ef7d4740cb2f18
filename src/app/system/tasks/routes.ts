/*
 * Registers the task list and the task card, each loaded on demand, and a menu entry with a badge.
 */
import type { ModuleRoutes } from '#app/module.ts'
import { badgeChange } from '#lib/data/badges.ts'

export default {
  pages: {
    '/system/tasks': { load: () => import('./list.ts') },
    '/system/tasks/:id': { load: () => import('./card.ts') },
  },
  menu: {
    parent: 'system',
    children: [{ name: 'Мои задачи', url: 'tasks', ico: 'fas fa-list-check', ac: 'all', badge: 'my_tasks' }],
  },
  pushes: {
    // A count of 0 is passed on; only a missing one is ignored.
    myTasks: ({ count }: { count?: number }) => count !== undefined && badgeChange('my_tasks', count),
  },
} satisfies ModuleRoutes
