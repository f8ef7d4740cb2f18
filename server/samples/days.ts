const day = 24 * 60 * 60 * 1000

/** Lists that tell of today keep up with the calendar: `2024-03-05`. */
export const daysAgo = (days: number): string => new Date(Date.now() - days * day).toLocaleDateString('sv-SE')

const startDay = Date.parse(daysAgo(0))
const sampleDays: Record<number, string> = {}

/** So many days after the day on which the server started, so that samples made after midnight still fit the others. */
export const sampleDay = (days: number): string =>
  (sampleDays[days] ??= new Date(startDay + days * day).toISOString().slice(0, 10))
