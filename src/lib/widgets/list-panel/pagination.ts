/** The page numbers to offer: the first, the last, and those near the current one. */
export function generatePagination(current: number, total: number, reach = 3): (number | '...')[] {
  const isOffered = (page: number) => page === 1 || page === total || Math.abs(page - current) <= reach
  return Array.from({ length: total }, (_, index) => index + 1).flatMap<number | '...'>((page) => {
    if (isOffered(page)) return [page]
    return isOffered(page - 1) ? ['...'] : []
  })
}
