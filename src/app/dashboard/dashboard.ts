import { html } from 'lit-html'
import type { Page } from '../../lib/page/page.ts'
import { session } from '../../lib/session/session.ts'

export default {
  title: 'Главная панель',
  view: () => html`<p class="greeting">Здравствуйте, ${session.user.name}!</p>`,
} satisfies Page
