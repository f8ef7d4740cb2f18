const typed = /^-?(\d+|\d{1,3}(\s\d{3})+)?([.,]\d*)?$/

/** Of a longer number the last digits are lost, here as in a spreadsheet. */
const mostDigits = 15

/** Digits before the point. */
export const wholeDigits = (text: string): number => text.replace(/[.,].*|\D/g, '').length

export const isExact = (text: string): boolean => wholeDigits(text) <= mostDigits

/** Reads a number as people write it: with a comma or a point, and its digits in groups. */
export function readNumber(text: string): number | undefined {
  const plain = text.trim()
  return typed.test(plain) && /\d/.test(plain) && isExact(plain)
    ? Number(plain.replace(/\s/g, '').replace(',', '.'))
    : undefined
}

/** A text that as a number would read the same; account numbers, codes and versions are none. */
export const isNumber = (text: string): boolean =>
  Number.isFinite(Number(text)) && String(Number(text)) === text
