import readWorkbook, { type CellValue } from 'read-excel-file/node'
import { Refusal } from '#server/authoring.ts'

export type Cell = string | number
export type Sheet = { name: string; row: Cell[][] }

const firstOf1970 = 25_569
const day = 86_400_000

/** Dates stay the day numbers that the file has. */
function cellOf(value: CellValue | null): Cell {
  if (value instanceof Date) return value.getTime() / day + firstOf1970
  return typeof value === 'number' ? value : String(value ?? '')
}

/** The date of a day number; nothing for a number that is hardly one. */
export const dateOfDayNumber = (number: number): string | undefined =>
  number >= firstOf1970 && number < 60_000
    ? new Date((number - firstOf1970) * day).toISOString().slice(0, 10)
    : undefined

export async function sheetsOf({ name, bytes }: { name: string; bytes: Buffer }): Promise<Sheet[]> {
  const sheets = await readWorkbook(bytes).catch(() => {
    throw new Refusal(200, { title: 'Файл не прочитан', mess: `«${name}» не является книгой Excel (.xlsx)` })
  })
  return sheets.map(({ sheet, data }) => ({ name: sheet, row: data.map((cells) => cells.map(cellOf)) }))
}
