import { _sqlToDate, toInput } from '#lib/text/dates.ts'

const workingDays = 3
const weekend = [6, 0]

/** The third working day after the receipt; public holidays count as working days. */
export function answerDeadline(received: string): string {
  if (!received) return ''
  const day = _sqlToDate(received)
  for (let left = workingDays; left > 0; ) {
    day.setDate(day.getDate() + 1)
    if (!weekend.includes(day.getDay())) left--
  }
  return toInput(day)
}

export const controlSentence = (liftCount: number) =>
  `Работа ${liftCount > 1 ? 'лифтов' : 'лифта'} по данному адресу взята под особый контроль.`

const introduction = 'В ходе проверки были проведены корректирующие мероприятия, а именно'

/** One measure ends the sentence; several follow it as a list. */
export function measuresWording(typed: string[]): { lead: string; single?: string; items: string[] } {
  const measures = typed.map((measure) => measure.trim()).filter(Boolean)
  const [first] = measures
  if (!first) return { lead: introduction, items: [] }
  if (measures.length > 1) return { lead: `${introduction}: `, items: measures }
  return { lead: `${introduction} `, single: first.charAt(0).toLowerCase() + first.slice(1), items: [] }
}
