import { oneLine } from '../text/one-line.ts'
import { numberText } from '../widgets/number-input.ts'

const dateLengths: Record<string, number> = { 'datetime-local': 19, datetime: 19, date: 10, month: 7 }

const two = (part: string) => part.padStart(2, '0')

/** Some records give their dates as people write them. */
const isoText = (text: string) =>
  text.replace(/^(\d{1,2})\.(\d{1,2})\.(\d{4})/, (_, day, month, year) => `${year}-${two(month)}-${two(day)}`)

const withZero = (time: string) => time.replace(/^\d:/, '0$&')

function timeOf(text: string): string {
  const [, time] = text.split(/[ T]/)
  return time ? withZero(time).slice(0, 5) : withZero(text)
}

function momentOf(text: string): string {
  const [day, time = '00:00'] = text.split(/[ T]/)
  return `${day}T${withZero(time)}`
}

const keepsLines = ['textarea', 'hidden']

/**
 * A stored text in the format of a field. The browser would drop a format that it doesn't know, and join words at
 * line breaks.
 */
export function textFor({ type, inputMode }: { type: string; inputMode?: string }, stored: string): string {
  if (!stored) return ''
  if (type === 'time') return timeOf(stored)
  if (type in dateLengths) {
    const date = isoText(stored)
    return (type.startsWith('datetime') ? momentOf(date) : date).slice(0, dateLengths[type])
  }
  if (inputMode === 'decimal') return numberText(stored)
  return keepsLines.includes(type) ? stored : oneLine(stored)
}

/** Users type the parts of dates and times one by one. */
export const hasParts = ({ type }: { type: string }) => type === 'time' || type in dateLengths

/** Somebody has typed only "24" as the year. Year 1 is what some databases store for a missing date. */
export const hasShortYear = ({ type, value }: { type: string; value: string }) =>
  type in dateLengths && value.startsWith('0') && !value.startsWith('0001-01-01')
