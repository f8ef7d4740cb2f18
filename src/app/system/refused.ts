import { html } from 'lit-html'
import type { Page } from '../../lib/page/page.ts'

export const refusedPage = (heading: string, first: string, second: string, icon?: string): Page => ({
  view: () => html`<div class="refused-page">
    ${icon ? html`<i class="${icon} refused-icon" aria-hidden="true"></i>` : ''}
    <h1>${heading}</h1>
    <h3>${first}</h3>
    <p>${second}</p>
    <a class="btn btn-primary" href="#/">Главная панель</a>
  </div>`,
})
