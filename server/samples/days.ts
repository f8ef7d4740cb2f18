const day = 24 * 60 * 60 * 1000

/** Lists that tell of today keep up with the calendar: `2024-03-05`. */
export const daysAgo = (days: number): string => new Date(Date.now() - days * day).toLocaleDateString('sv-SE')
