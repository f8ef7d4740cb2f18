import { html } from 'lit-html'
import type { Page } from '#lib/page/page.ts'

/** A page of three tabs, for the tests of the page's life. */
export default {
  title: 'Проба',
  crumbs: [{ a: '#/registers', n: 'Журналы' }],
  tabs: ['first', 'second', 'third'].map((id) => ({
    id,
    title: id,
    view: () => html`<output data-shown=${id}>0</output>`,
    show: (_visit, pane) => {
      const count = pane.querySelector('output')!
      count.textContent = String(Number(count.textContent) + 1)
    },
  })),
} satisfies Page
