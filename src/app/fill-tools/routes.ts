/*
 * Registers the console fill routines as a lazily loaded service, conditional on debug mode.
 */
import type { ModuleRoutes } from '#app/module.ts'
import { GConf } from '#lib/config.ts'
import { lazy } from '#lib/lazy.ts'

export default {
  services: [{ when: () => GConf.debug, ...lazy(() => import('./fill-tools.ts'), 'start') }],
} satisfies ModuleRoutes
