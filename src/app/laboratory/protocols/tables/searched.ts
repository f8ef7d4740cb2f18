/** Scrolls up to the first matches of a table's search. */
export function showMatches(search: HTMLElement): void {
  const table = search.closest('table')
  if (table && table.getBoundingClientRect().top < 0) table.scrollIntoView({ behavior: 'instant' })
}
