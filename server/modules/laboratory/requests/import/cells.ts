import { isoDate } from '#server/authoring.ts'
import { dateOfDayNumber } from '../workbook.ts'

// How a cell's text is read; `undefined` says that it can't be.

export function numberIn(text: string): number | undefined {
  const [digits] = /^\d+(\.\d+)?/.exec(text.replaceAll(/\s/g, '').replace(',', '.')) ?? []
  return digits === undefined ? undefined : Number(digits)
}

export const dateIn = (text: string): string | undefined =>
  dateOfDayNumber(Number(text)) ?? /^\d{4}-(0[1-9]|1[0-2])-[0-3]\d/.exec(isoDate(text))?.[0]

const monthNames = ['янв', 'фев', 'мар', 'апр', 'ма[йя]', 'июн', 'июл', 'авг', 'сен', 'окт', 'ноя', 'дек']

/** A month without a year is one of the given year. */
export function monthIn(text: string, year: string): string | undefined {
  const date = dateIn(text)
  if (date) return date.slice(0, 7)
  const named = monthNames.findIndex((name) => new RegExp(`^${name}`, 'i').test(text)) + 1
  const month = named || Number(/^\d\d?(?!\d)/.exec(text)?.[0])
  if (!(month >= 1 && month <= 12)) return undefined
  return `${/\d{4}/.exec(text)?.[0] ?? year}-${String(month).padStart(2, '0')}`
}

export function yearIn(text: string): number | undefined {
  const [year] = /(?<!\d)(19|20)\d\d(?!\d)/.exec(dateIn(text) ?? text) ?? []
  return year === undefined ? undefined : Number(year)
}

/** Splits "ул Мира, д 5, подъезд 2" into the address and the entrance. */
export function withoutEntrance(text: string): [address: string, entrance: string] {
  const [, address = text, entrance = ''] =
    /^(.*?)[,\s]+(?:подъезд|под\.?|п\.?)\s*(\d+)\s*$/i.exec(text) ?? []
  return [address, entrance]
}
