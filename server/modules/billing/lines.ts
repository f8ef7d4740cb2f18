/*
 * Builds, reads and totals the priced lines that acts and invoices store, in roubles rounded to
 * kopecks. Lines come from a form through sentItems or are made by itemLine, which protocolLine
 * extends with a protocol id. linesOf is the way back from storage and drops whatever is not a
 * line.
 */
import { isRecord, numberOf, recordOf, type Sent, textOf, type Value } from '#server/authoring.ts'

/** An item of an act or an invoice. A line of the laboratory's act names its protocol too. */
export type Line = { item: string; count: number; q: string; price: number; sum: number; protocol?: number }

const isLine = (value: Value): value is Line => isRecord(value) && 'sum' in value

export const linesOf = ({ lines }: { lines?: Value }): Line[] =>
  Array.isArray(lines) ? lines.filter(isLine) : []

export const inKopecks = (roubles: number) => Math.round(roubles * 100) / 100

/**
 * Rounding after the addition removes floating-point residue, so 0.1 and 0.2 total exactly 0.3.
 */
export const totalOf = (lines: Line[]) => inKopecks(lines.reduce((total, { sum }) => total + sum, 0))

export const itemLine = (item: string, count: number, price: number, q = 'шт.'): Line => ({
  item,
  count,
  q,
  price,
  sum: inKopecks(count * price),
})

export const protocolLine = (id: number, prnum: string, price: number): Line => ({
  ...itemLine(`Оценка соответствия лифта, протокол № ${prnum}`, 1, price),
  protocol: id,
})

export const asItems = (lines: Line[]): Line[] => lines.map(({ protocol: _protocol, ...item }) => item)

/**
 * The sum is taken as sent and is not derived from count and price.
 */
export const sentItems = (list: Sent | undefined): Line[] =>
  Object.values(recordOf(list))
    .map(recordOf)
    .map(({ item, count, q, price, sum }) => ({
      item: textOf(item),
      count: numberOf(count),
      q: textOf(q),
      price: numberOf(price),
      sum: numberOf(sum),
    }))

/** The protocols that were sent, at their new prices. */
export function repriced(lines: Line[], list: Sent): Line[] {
  const prices = recordOf(list)
  return lines.flatMap((line) => {
    const sent = prices[String(line.protocol)]
    // A protocol line has a count of 1, so its sum equals its price.
    return sent === undefined ? [] : { ...line, price: numberOf(sent), sum: numberOf(sent) }
  })
}
