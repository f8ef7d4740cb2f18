/**
 * Moves the left edge of a floating element as far as needed to keep the element in the page. The place of the page's
 * scrollbar doesn't belong to the page.
 */
export const leftWithinPage = (left: number, width: number, gap: number) =>
  Math.max(gap, Math.min(left, document.body.clientWidth - width - gap))
