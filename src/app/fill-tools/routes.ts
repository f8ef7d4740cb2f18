import { GConf } from '../../lib/config.ts'
import { lazy } from '../../lib/lazy.ts'
import type { ModuleRoutes } from '../module.ts'

export default {
  services: [{ when: () => GConf.debug, ...lazy(() => import('./fill-tools.ts'), 'start') }],
} satisfies ModuleRoutes
