import type { Cell } from 'write-excel-file/browser'
import { _sqlToDate } from '../../../text/dates.ts'
import { isExact } from '../../../text/numbers.ts'
import type { Column } from '../../columns/column.ts'

/** Spreadsheets store universal time; the date must stay the one that users see. */
function dateIn(value: string): Date | undefined {
  const date = _sqlToDate(value)
  return date.getTime() > 0 ? new Date(date.getTime() - date.getTimezoneOffset() * 60_000) : undefined
}

/** A cell for the spreadsheet: its text, or the value itself if it is a date or a number. */
export function sheetCell(holds: Column['holds'], value: unknown, text: string): Cell {
  const own = String(value ?? '').trim()
  const date = holds === 'date' ? dateIn(own) : undefined
  if (date) return { value: date, format: own.length > 10 ? 'dd.mm.yyyy hh:mm' : 'dd.mm.yyyy' }
  const isNumber = holds === 'number' || (typeof value === 'number' && text === own)
  if (isNumber && own && Number.isFinite(Number(own)) && isExact(own)) return Number(own)
  return text || null
}
