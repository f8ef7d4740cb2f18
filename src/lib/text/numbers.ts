const typed = /^-?(\d+|\d{1,3}(\s\d{3})+)?([.,]\d*)?$/

/** Reads a number as people write it: with a comma or a point, and its digits in groups. */
export function readNumber(text: string): number | undefined {
  const plain = text.trim()
  return typed.test(plain) && /\d/.test(plain)
    ? Number(plain.replace(/\s/g, '').replace(',', '.'))
    : undefined
}

/** A text that as a number would read the same; account numbers, codes and versions are none. */
export const isNumber = (text: string): boolean =>
  Number.isFinite(Number(text)) && String(Number(text)) === text
