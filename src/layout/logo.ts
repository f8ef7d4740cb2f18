import { html } from 'lit-html'
import { GConf } from '../lib/config.ts'
import { data } from '../lib/data/settings.ts'

/** The product's name with the deployment's own titles, shown as text. */
export function productName() {
  const { title, personal } = data.sets.system ?? {}
  return html`<a class="product" href="#/">
      <img class="product-mark" src="/favicon.svg" alt="Главная панель" />
      <span class="red">${personal?.h1 || 'Kor'}</span><span class="smoke sec">${personal?.h2 || 'vim'}</span>
    </a>
    <small class="kv-type">${personal?.h3 || title || GConf.title}</small>`
}
