import { format, toInput } from '#lib/text/dates.ts'

export const PeriodType = { month: '1', year: '12' } as const

export const monthOf = (day: Date) => format('Y-m', day)

const monthBefore = (day: Date, date = 1) => new Date(day.getFullYear(), day.getMonth() - 1, date)

/** Early in a month there is little to report yet, so the period reaches a month back. */
export const defaultPeriod = (today: Date) => ({
  start: today.getDate() < 10 ? toInput(monthBefore(today, today.getDate())) : `${monthOf(today)}-01`,
  end: toInput(today),
})

export const consolidatedMonth = (today: Date) => monthOf(today.getDate() > 20 ? today : monthBefore(today))

/** The period of a plan after its type was changed. */
export function periodAs(type: string, period: string, today: Date): string {
  if (type === PeriodType.year) return period.replace(/^(\d{4})-\d\d$/, '$1')
  const year = Number(period)
  return year >= 2001 && year <= 2089 ? `${year}-${format('m', today)}` : period
}
