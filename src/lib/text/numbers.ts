const typed = /^-?(\d+|\d{1,3}(\s\d{3})+)?([.,]\d*)?$/

/** A number with more digits loses its last ones, as in a spreadsheet. */
const mostDigits = 15

export const isExact = (text: string): boolean => text.replace(/[.,].*|\D/g, '').length <= mostDigits

/** Reads a typed number: with a comma or a point, and with or without digit groups. */
export function readNumber(text: string): number | undefined {
  const plain = text.trim()
  return typed.test(plain) && /\d/.test(plain) && isExact(plain)
    ? Number(plain.replace(/\s/g, '').replace(',', '.'))
    : undefined
}
