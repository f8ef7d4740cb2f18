import { toInput } from '#lib/text/dates.ts'

export function sumText(quantity: string, price: string): string {
  const sum = Number(quantity) * Number(price)
  return Number.isFinite(sum) ? sum.toLocaleString('ru-RU') : '-'
}

/** The same day of the next month; a day which that month lacks runs on into the one after. */
export const validUntil = (today = new Date()): string =>
  toInput(new Date(today.getFullYear(), today.getMonth() + 1, today.getDate()))

/** The state register writes posts in capitals. */
export const postText = (post: string): string => post.slice(0, 1).toUpperCase() + post.slice(1).toLowerCase()

/** What the server proposes for the contract: kind of assessment, price, quantity and the proposal's id. */
export type Terms = Partial<Record<'tp' | 'price' | 'quan' | 'kp', string | number | null>>

export function contractQuery({ tp, price, quan, kp }: Terms): string {
  const given = Object.entries({ action: 'addAgree', tp, price, quan, kp }).filter(([, value]) => value)
  return String(new URLSearchParams(given.map(([name, value]) => [name, String(value)])))
}
