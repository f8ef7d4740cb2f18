import { html, render } from 'lit-html'
import { routeChange } from '#lib/routes.ts'

const focusOn = (selector: string) => () =>
  document.querySelector<HTMLElement>(selector)?.focus({ preventScroll: true })

export const focusContent = focusOn('.page-content')

/** The first two stops of the Tab key skip the menu. A page that was chosen in the menu by keyboard gets the focus. */
export function startSkipLinks(): void {
  render(
    html`<button type="button" class="btn btn-primary" @click=${focusContent}>Перейти к содержимому</button>
      <button type="button" class="btn btn-primary" @click=${focusOn('.morphsearch-input')}>Перейти к поиску</button>`,
    document.querySelector<HTMLElement>('.skip-links')!,
  )
  routeChange.shown.on(
    () => document.querySelector('.nav-sidebar li:not(.nav-parent) > a:focus-visible') && focusContent(),
  )
}
