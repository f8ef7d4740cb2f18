import { whenDrawn } from '#lib/marked.ts'

const keptFree = 50
const far = 100

/** Areas that scroll by themselves: as high as marked, or as high as the window allows. */
whenDrawn('.withScroll[data-height]', ({ style, dataset }) => {
  const { height, padding = '0' } = dataset
  if (height === 'window') style.maxHeight = `calc(100vh - ${Number(padding) + keptFree}px)`
  else style.height = `${height}px`
})

/** The control that leads back to the top shows once the page has been scrolled some way down. */
export function followScrolling(): void {
  const control = document.querySelector<HTMLElement>('.scrollup')!
  const show = () => control.classList.toggle('is-shown', window.scrollY > far)
  window.addEventListener('scroll', show, { passive: true })
  control.addEventListener('click', () => window.scrollTo({ top: 0, behavior: 'smooth' }))
  show()
}
