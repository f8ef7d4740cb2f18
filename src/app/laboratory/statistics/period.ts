import { format, fromDB, toInput } from '#lib/text/dates.ts'

// A period is a text whose form tells its kind: 2024, 2024-02 or 2024-02-10 - 2024-03-05.

export type PeriodKind = 'month' | 'year' | 'period'

/** What the inputs of the period dialog hold. */
type PeriodInputs = Record<'kind' | 'month' | 'year' | 'start' | 'end', string>

const dash = ' - '

export const kindOf = (period: string): PeriodKind =>
  period.length > 11 ? 'period' : period.length > 6 ? 'month' : 'year'

/** The month of today; the one before it until the given day. */
export const recentMonth = (today: Date, previousUntil: number): string =>
  format('Y-m', new Date(today.getFullYear(), today.getMonth() - (today.getDate() <= previousUntil ? 1 : 0)))

export function periodText(period: string): string {
  const [start, end] = period.split(dash)
  if (end) return `с ${fromDB(start)} по ${fromDB(end)}`
  return kindOf(period) === 'month' ? fromDB(`${period}-01`, 'F Y') : `${period} г.`
}

/** What the period doesn't say follows from its first day. */
export function inputsOf(period: string): PeriodInputs {
  const [first = '', end] = period.split(dash)
  const [year = '', month = '01', day = '01'] = first.split('-')
  return {
    kind: kindOf(period),
    year,
    month: `${year}-${month}`,
    start: `${year}-${month}-${day}`,
    end: end ?? toInput(new Date(Number(year), Number(month), 0)),
  }
}

export function periodOf({ kind, month, year, start, end }: PeriodInputs): string {
  if (kind === 'period') return start && end && `${start}${dash}${end}`
  return kind === 'month' ? month : year
}
