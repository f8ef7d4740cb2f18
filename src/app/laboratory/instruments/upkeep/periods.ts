/*
 * Supplies the arithmetic and wording of maintenance periods for the plan and the log.
 */
import { _sqlToDate, toInput } from '#lib/text/dates.ts'
import type { Plan } from '../stored-texts.ts'

/** Days → their name. */
export const usualPeriods: Record<number, string> = {
  1: 'ежедневно',
  7: '1 раз в неделю',
  30: '1 раз в месяц',
  90: '1 раз в квартал',
  180: '1 раз в пол года',
  365: '1 раз в год',
}

export const periodLabel = (days: number): string => usualPeriods[days] ?? `1 раз в ${days} дней`

/**
 * The 0 lets an empty plan start at 1. Gaps left by removed entries are not filled: keys 1 and 3
 * give 4.
 */
export const nextKey = (plan: Plan): number => Math.max(0, ...Object.keys(plan).map(Number)) + 1

const [sunday, saturday] = [0, 6]

/** The day of the next maintenance, moved from a weekend to its Monday. */
export function nextDate(done: string, days: number): string | undefined {
  const date = _sqlToDate(done)
  if (!days || date.getTime() <= 0) return undefined
  date.setDate(date.getDate() + days)
  while ([saturday, sunday].includes(date.getDay())) date.setDate(date.getDate() + 1)
  // An invalid date has the time NaN, which passes both the check for <= 0 and the weekend loop,
  // so it is caught here.
  return Number.isNaN(date.getTime()) ? undefined : toInput(date)
}
