import { routeChange } from '#lib/routes.ts'
import { ZURizi } from '#lib/zurizi.ts'

const afterLoad = 500

/** Removes the start-up overlay once the window has loaded, which may have happened already. */
export function removeOverlay(): void {
  const remove = () =>
    setTimeout(() => {
      document.querySelector('.loader-overlay')?.classList.add('loaded')
      ZURizi.pageInitF.loaded = true
    }, afterLoad)
  if (document.readyState === 'complete') remove()
  else window.addEventListener('load', remove, { once: true })
}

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
