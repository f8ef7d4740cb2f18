/*
 * Builds a page that turns the user away, from a sign and three texts given by the caller, with a
 * link home.
 */
import './refused.css'
import { html, type TemplateResult } from 'lit-html'
import type { Page } from '#lib/page/page.ts'

export const refusedPage = (sign: TemplateResult, heading: string, first: string, second: string): Page => ({
  view: () => html`<div class="refused-page">
    ${sign}
    <h1>${heading}</h1>
    <h3>${first}</h3>
    <p>${second}</p>
    <a class="btn btn-primary" href="#/">Главная панель</a>
  </div>`,
})
