import { format } from '#lib/text/dates.ts'

export type Cell = string | number | null | undefined

interface Sheet {
  name: string
  /** Its rows from the top. */
  row?: Cell[][]
}

/** An uploaded workbook as the server has read it. */
export interface Workbook {
  /** The id of the import procedure. */
  rid: number | string
  list: Record<string, Sheet>
}

export const rowsOf = (sheet: Sheet | undefined): Cell[][] => sheet?.row ?? []

/** The key of the sheet with the most rows; of equals the first. */
export function largestSheet({ list }: Workbook): string {
  const bySize = Object.entries(list).sort(([, one], [, other]) => rowsOf(other).length - rowsOf(one).length)
  return bySize[0]?.[0] ?? ''
}

export const isBlank = (cell: Cell) => cell === '' || cell === ' '

const firstOf1970 = 25_569
const lastDayNumber = 60_000

/** A spreadsheet's day number as a date; any other cell as it is. */
export function asDate(cell: Cell): string {
  const day = Number(cell)
  if (!(day > firstOf1970 - 1 && day < lastDayNumber)) return String(cell ?? '')
  return format('d.m.Y', new Date(1970, 0, 1 + Math.floor(day) - firstOf1970))
}

/** The first three values of a column. */
export const samplesOf = (rows: Cell[][], column: number, asDates: boolean): string[] =>
  rows
    .map((row) => row[column])
    .filter((cell) => !isBlank(cell))
    .slice(0, 3)
    .map((cell) => (asDates ? asDate(cell) : String(cell ?? '')))
