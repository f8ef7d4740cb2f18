/** Days as years of 365 days and months of 30; empty for less than a month. */
export function getTimeStr(days: number): string {
  const years = Math.floor(days / 365)
  const months = Math.floor((days % 365) / 30)
  return (years > 0 ? `${years} ${years > 4 ? 'л. ' : 'г. '}` : '') + (months > 0 ? `${months} мес.` : '')
}
