const typed = /^-?(\d+|\d{1,3}(\s\d{3})+)?([.,]\d*)?$/

/** Of a longer number the last digits are lost, here as in a spreadsheet. */
const mostDigits = 15

export const isExact = (text: string): boolean => text.replace(/[.,].*|\D/g, '').length <= mostDigits

/** Reads a number as people write it: with a comma or a point, and its digits in groups. */
export function readNumber(text: string): number | undefined {
  const plain = text.trim()
  return typed.test(plain) && /\d/.test(plain) && isExact(plain)
    ? Number(plain.replace(/\s/g, '').replace(',', '.'))
    : undefined
}
