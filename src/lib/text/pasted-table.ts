const special = /[\t\n"]/
const cells = /(?:"([^"]*(?:""[^"]*)*)"|([^\t\n]*))(\t|\n|$)/g

/**
 * The cells of a copied table, line by line. Spreadsheets quote a cell with tabs or line breaks and double its quotes;
 * the quotes of any other cell are its own.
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

/** Cells as the text that spreadsheets exchange. An empty last line needs an end, or it would be none. */
export const writeTable = (table: string[][]): string =>
  table
    .map((line) => line.map(written).join('\t'))
    .join('\n')
    .replace(/\n$/, '\n\n')
