import { toInput } from '#lib/text/dates.ts'

/** The date of a place in a month's whole weeks, whose first and last days may belong to its neighbours. */
export function dateAt(month: string, days: { d: number; on?: boolean }[], place: number): string {
  const [year = 0, number = 1] = month.split('-').map(Number)
  const { d = 1, on } = days[place] ?? {}
  const monthsBegun = on ? 1 : days.slice(0, place + 1).filter((day) => Number(day.d) === 1).length
  return toInput(new Date(year, number - 2 + monthsBegun, d))
}
