/** Without it a spreadsheet program reads the file in the system's own encoding. */
const byteOrderMark = '\ufeff'

/**
 * What begins like a formula, also after a semicolon or a line break inside a text: where semicolons separate cells, as
 * in Russian Excel, one begins there. Signed numbers and phone numbers are no formulas, unless they could be worked out.
 */
const formula =
  /(^|[;\t\r\n])(["\s]*)(?=[=@]|[+-][^;\r\n]*[^\d\s.,()+;-]|[+-][ (]*[\d.,]*[ )]*[+-][ (+-]*\d)/g

const quoted = (text: string) => `"${text.replace(formula, "$1$2'").replaceAll('"', '""')}"`

/** Comma-separated values; no text of a record is run as a formula by the program that opens them. */
export const csv = (lines: string[][]): string =>
  byteOrderMark + lines.map((line) => line.map(quoted).join(',')).join('\r\n')
