/**
 * Turns milliseconds into clock text; minutes run past 99, as in 100:01.
 */
const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Minutes and seconds, without hours. */
export function talkTime(milliseconds: number): string {
  const seconds = Math.floor(milliseconds / 1000)
  return `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`
}
