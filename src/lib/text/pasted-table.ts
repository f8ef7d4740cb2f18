const special = /[\t\n"]/
const cells = /(?:"([^"]*(?:""[^"]*)*)"|([^\t\n]*))(\t|\n|$)/g

/**
 * The cells of a copied table, line by line. Spreadsheets put a cell with tabs or line breaks in quotes and double
 * the quotes within; other quotes belong to the text.
 */
export function readTable(text: string): string[][] {
  const table: string[][] = [[]]
  const lines = text.replaceAll('\r\n', '\n').replace(/\n$/, '')
  for (const [, quoted, plain = `"${quoted}"`, end] of lines.matchAll(cells)) {
    const isQuoted = quoted !== undefined && special.test(quoted)
    table.at(-1)!.push(isQuoted ? quoted.replaceAll('""', '"') : plain)
    if (end === '\n') table.push([])
    if (!end) break
  }
  return table
}

const written = (text: string) => (/[\t\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text)

/** Cells in the text format that spreadsheets exchange. An empty last line needs a line break to count. */
export const writeTable = (table: string[][]): string =>
  table
    .map((line) => line.map(written).join('\t'))
    .join('\n')
    .replace(/\n$/, '\n\n')
