import { badgeChange } from '../../../lib/data/badges.ts'
import type { ModuleRoutes } from '../../module.ts'

export default {
  pushes: {
    myTasks: ({ count }: { count?: number }) => count !== undefined && badgeChange('my_tasks', count),
  },
} satisfies ModuleRoutes
