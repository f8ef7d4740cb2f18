import { lazy } from '../../../lib/lazy.ts'
import type { ModuleRoutes } from '../../module.ts'

export default {
  pushes: lazy(() => import('./backup-status.ts'), 'backup'),
} satisfies ModuleRoutes
