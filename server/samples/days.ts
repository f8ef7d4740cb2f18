const day = 24 * 60 * 60 * 1000

/** A date relative to today: `2024-03-05`. */
export const daysAgo = (days: number): string => new Date(Date.now() - days * day).toLocaleDateString('sv-SE')

const startDay = Date.parse(daysAgo(0))
const sampleDays: Record<number, string> = {}

/** The same relative to the start of the server, so that samples made after midnight still match the others. */
export const sampleDay = (days: number): string =>
  (sampleDays[days] ??= new Date(startDay + days * day).toISOString().slice(0, 10))
