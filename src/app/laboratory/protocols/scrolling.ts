/** Scrolls up to where a table or a tab begins, if that is above the window or behind the bars. */
export function showStart(element: Element): void {
  const behindBars = Number.parseFloat(getComputedStyle(element).scrollMarginTop)
  if (element.getBoundingClientRect().top < behindBars) element.scrollIntoView({ behavior: 'instant' })
}
