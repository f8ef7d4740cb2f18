import { routeChange } from '../lib/routes.ts'

/** The bar that runs while a page is being loaded. */
export function followLoading(): void {
  const bar = document.querySelector<HTMLElement>('.page-spinner-loader')!
  routeChange.started.on(() => {
    bar.hidden = false
  })
  routeChange.shown.on(() => {
    bar.hidden = true
  })
}
