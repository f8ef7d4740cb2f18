import { whenDrawn } from '../marked.ts'

/** Text areas grow with their text. Browsers that can't do this themselves are measured at each input. */
if (typeof CSS !== 'undefined' && !CSS.supports('field-sizing', 'content'))
  whenDrawn('textarea', (area) => {
    const fit = () => {
      area.style.height = 'auto'
      area.style.height = `${area.scrollHeight + area.offsetHeight - area.clientHeight}px`
    }
    area.addEventListener('input', fit)
    new IntersectionObserver(fit).observe(area)
  })
