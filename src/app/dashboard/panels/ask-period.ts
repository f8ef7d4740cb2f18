import { askFields } from '#lib/form/ask.ts'
import * as field from '#lib/form/fields/inputs.ts'

/** The day or the month that the user picks; empty if he picks none. */
export async function askPeriod(kind: 'date' | 'month', title: string, date: string): Promise<string> {
  const input = kind === 'date' ? field.date('date', 'Дата') : field.month('date', 'Месяц')
  const answer = await askFields({ title, fields: [input], presets: { date }, yes: 'Смотреть' })
  return String(answer?.date ?? '')
}
