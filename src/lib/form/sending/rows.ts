export type Entry = [name: string, value: FormDataEntryValue]

/**
 * The name of a field in a repeating row. Rows keep their key while others come and go; they are numbered when the
 * form is sent.
 */
export const cellName = (list: string, key: number, column: string) => `${list}[#${key}][${column}]`

const cellPattern = /^(?<list>.+)\[#(?<key>\d+)\]\[(?<column>[^\]]+)\](?<rest>.*)$/

/** A field's name without its row. */
export const columnOf = (name: string) => cellPattern.exec(name)?.groups?.column ?? name

/** Numbers the rows of a list from 0, without the empty ones. A list without rows is sent as empty. */
export function withNumberedRows(entries: Entry[], list: string): Entry[] {
  const others: Entry[] = []
  const rows = new Map<string | undefined, Entry[]>()
  for (const [name, value] of entries) {
    const cell = cellPattern.exec(name)?.groups
    if (cell?.list !== list) others.push([name, value])
    else rows.set(cell.key, [...(rows.get(cell.key) ?? []), [`[${cell.column}]${cell.rest}`, value]])
  }
  const cells = [...rows.values()]
    .filter((row) => row.some(([, value]) => value !== ''))
    .flatMap((row, number) => row.map(([column, value]): Entry => [`${list}[${number}]${column}`, value]))
  return cells.length ? [...others, ...cells] : [...others, [`${list}[]`, '']]
}
