import { html } from 'lit-html'
import { GConf } from '#lib/config.ts'
import { data } from '#lib/data/settings.ts'
import { sanitised } from '#lib/text/sanitised.ts'

/** The product's name with the deployment's own titles. Only that of the product's type may be markup. */
export function productName() {
  const { title, personal } = data.sets.system ?? {}
  const [first, second] = [personal?.h1 || 'Kor', personal?.h2 || 'vim']
  return html`<a class="product" href="#/" aria-label=${first + second}>
      <img class="product-mark" src="/favicon.svg" alt="" />
      <span class="red">${first}</span><span class="smoke sec">${second}</span>
    </a>
    <small class="kv-type">${personal?.h3 || (title ? sanitised(title) : GConf.title)}</small>`
}
