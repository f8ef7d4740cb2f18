import { whenDrawn } from '../marked.ts'

/** Text areas are as high as their text. Where the browser doesn't see to it by itself, each input measures. */
if (typeof CSS !== 'undefined' && !CSS.supports('field-sizing', 'content'))
  whenDrawn('textarea', (area) => {
    const fit = () => {
      area.style.height = 'auto'
      area.style.height = `${area.scrollHeight + area.offsetHeight - area.clientHeight}px`
    }
    area.addEventListener('input', fit)
    new IntersectionObserver(fit).observe(area)
  })
