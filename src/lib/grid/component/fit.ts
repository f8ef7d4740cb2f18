import type { Grid } from './grid.ts'

const leastHeight = 300

/** The element of a list that fills its page, its tab or a record page. */
const wholePage = `:is(
  .page > .list:nth-child(1 of :not(.header)):last-child,
  .page .tab-pane > .list:nth-child(1 of :not(h3)):last-child,
  .page :is(.tab-pane, .record) > .embedded:nth-child(1 of :not(h3)):last-child > .list
) > .grid`

const pixels = (...lengths: string[]) => lengths.reduce((sum, length) => sum + Number.parseFloat(length), 0)

/** The height of the window without what is above and below the list, independent of the scroll position. */
function roomFor(host: HTMLElement): number {
  let taken = 0
  for (let part: Element | null = host; part instanceof HTMLElement; part = part.offsetParent)
    taken += part.offsetTop + (part === host ? 0 : part.clientTop)
  for (let part = host.parentElement; part?.closest('.page-content'); part = part.parentElement) {
    const { paddingBottom, borderBottomWidth, marginBottom } = getComputedStyle(part)
    taken += pixels(paddingBottom, borderBottomWidth, marginBottom)
  }
  return document.documentElement.clientHeight - Math.ceil(taken)
}

/** Fits such a list into the window, so that its scroll bar and its count stay visible. */
export function fitToWindow({ host, visit }: Grid): void {
  const page = host.closest('.page')
  if (!page || !host.matches(wholePage)) return
  host.classList.add('grid-fitted')
  const fit = () => {
    // A list has no offset parent while it is hidden or fills the screen.
    if (host.offsetParent) host.style.setProperty('--room', `${Math.max(leastHeight, roomFor(host))}px`)
  }
  const watch = new ResizeObserver(() => requestAnimationFrame(fit))
  watch.observe(page)
  watch.observe(host)
  visit.onEnd(() => watch.disconnect())
  visit.on(window, 'resize', fit)
  fit()
}
