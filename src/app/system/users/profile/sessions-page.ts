/*
 * Shows the user's own sessions as a page by embedding `ownSessions` in a panel without a title.
 */
import { embed } from '#lib/page/embed.ts'
import type { Page } from '#lib/page/page.ts'
import { panel } from '#lib/page/panel.ts'
import { ownSessions } from './dialogs/sessions.ts'

export default {
  title: 'Сеансы',
  icon: 'fas fa-laptop',
  crumbs: [{ a: '#/system/my', n: 'Мой профиль' }],
  view: (visit) => panel('', embed(ownSessions, visit)),
} satisfies Page
