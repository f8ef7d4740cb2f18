import { lazy } from '../../../lib/lazy.ts'
import type { ModuleRoutes } from '../../module.ts'

export default {
  pages: { '/system/chatter': { load: () => import('./page.ts') } },
  services: [{ when: ({ list }) => list.chatter?.id, ...lazy(() => import('./widget.ts'), 'start') }],
} satisfies ModuleRoutes
