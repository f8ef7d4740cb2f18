/** Without it a spreadsheet program reads the file in the system's own encoding. */
const byteOrderMark = '\ufeff'

/** Signed numbers and phone numbers are not formulas. */
const isFormula = (text: string) =>
  /^[=@\t\r]/.test(text) || (/^[+-]/.test(text) && /[^\d\s.,()+-]/.test(text))

const quoted = (text: string) => `"${isFormula(text) ? "'" : ''}${text.replaceAll('"', '""')}"`

/** Comma-separated values; no text of a record is run as a formula by the program that opens them. */
export const csv = (lines: string[][]): string =>
  byteOrderMark + lines.map((line) => line.map(quoted).join(',')).join('\r\n')
