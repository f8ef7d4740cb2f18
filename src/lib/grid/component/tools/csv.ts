/** Without this mark spreadsheet programs don't recognise the encoding. */
const byteOrderMark = '\ufeff'

/**
 * Finds text that a spreadsheet program could take for a formula, also after a semicolon or a line break, where
 * Russian Excel begins a new cell. Signed numbers and phone numbers are allowed if they can't be computed.
 */
const formula =
  /(^|[;\t\r\n])(["\s]*)(?=[=@]|[+-][^;\r\n]*[^\d\s.,()+;-]|[+-][ (]*[\d.,]*[ )]*[+-][ (+-]*\d)/g

const quoted = (text: string) => `"${text.replace(formula, "$1$2'").replaceAll('"', '""')}"`

/** Comma-separated values. No text of a record is run as a formula by the program that opens them. */
export const csv = (lines: string[][]): string =>
  byteOrderMark + lines.map((line) => line.map(quoted).join(',')).join('\r\n')
