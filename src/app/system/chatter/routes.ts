/*
 * Registers the chat page, and the widget as a service for sessions with a chat account id.
 */
import type { ModuleRoutes } from '#app/module.ts'
import { lazy } from '#lib/lazy.ts'

export default {
  pages: { '/system/chatter': { load: () => import('./page.ts') } },
  services: [{ when: ({ list }) => list.chatter?.id, ...lazy(() => import('./widget.ts'), 'start') }],
} satisfies ModuleRoutes
