import type { FieldValue } from '#lib/server/fields.ts'
import { format, toInput } from '#lib/text/dates.ts'
import { inKopecks } from '../kopecks.ts'

/** Until this day of a month, acts are still formed for the month before. */
const closingDay = 20

export function proposedPeriod(today: Date) {
  const end = today.getDate() < closingDay ? new Date(today.getFullYear(), today.getMonth(), 0) : today
  const month = format('Y-m', end)
  return { month, from: `${month}-01`, to: toInput(end) }
}

type Amount = number | string | null

/** A line of an act or an invoice: an item, or in the laboratory's act a protocol with its price. */
export type Line = {
  id: number | string
  item?: string
  count?: Amount
  /** The unit. */
  q?: string
  price?: Amount
  sum?: Amount
}

/** Without a quantity or a price the total stays as it was typed. */
export const lineSum = ({ count, price, sum }: Line) =>
  Number(count) && Number(price) ? Number(count) * Number(price) : sum

/** A line's total as it is shown; it is sent as it was worked out. */
export const shownSum = (sum: Line['sum']) =>
  Number(sum) ? String(inKopecks(Number(sum))) : String(sum ?? '')

export const lineHeight = ({ item }: Line) =>
  Math.max(32, 18 * (Math.floor(String(item ?? '').length / 75) + 1))

/** In the document's order, however the table is sorted or filtered. */
export const sentItems = (lines: Line[]): FieldValue =>
  lines
    .toSorted((one, other) => Number(one.id) - Number(other.id))
    .map(({ item, count, q, price, sum }) => ({ item, count, q, price, sum }))

export const sentPrices = (lines: Line[]): FieldValue =>
  Object.fromEntries(lines.map(({ id, price }) => [id, price]))

/** The server has several ways of saying that an invoice is not paid. */
export const paymentDate = (paid: unknown): string =>
  typeof paid === 'string' && !/^(--|0000-)/.test(paid) ? paid : ''
