import { html } from 'lit-html'
import { tell } from '../dialog/question.ts'
import { quietly } from '../server/request.ts'
import type { Page } from './page.ts'
import { failedState } from './states.ts'

/** Shown instead of a page whose code could not be loaded. */
export const notLoadedPage: Page = {
  view: () => html`<section class="panel">
    ${failedState('Не удалось загрузить страницу. Проверьте подключение к сети.', retry)}
  </section>`,
}

/** Browsers remember a failed import until they reload. Without a connection a reload would lose the client. */
async function retry(): Promise<void> {
  const response = await quietly(fetch(location.pathname, { cache: 'no-store' }))
  if (response?.ok) location.reload()
  else tell('error', 'Нет связи с сервером', 'Проверьте подключение к сети и повторите попытку.')
}
