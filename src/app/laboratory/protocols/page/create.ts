import { tell } from '#lib/dialog/question.ts'
import * as field from '#lib/form/fields.ts'
import type { Visit } from '#lib/visit.ts'
import type { ProtocolRecord } from '../record.ts'
import { ftch, prompt } from './prompt.ts'

/** Asks for the date of the tests and has the protocol made; for one that exists the server starts it over. */
export async function create(id: number, visit: Visit, plandat?: string | null) {
  const reply = await prompt(visit, {
    title: 'Новый протокол',
    fields: [field.date('tdate', 'Дата проведения измерений:', { value: plandat || field.today })],
    yes: 'Создать',
    check: (form) => (form.text('tdate') ? undefined : 'Укажите дату'),
    send: ({ tdate }) => ftch<{ res?: Partial<ProtocolRecord> }>('add', { id, tdate }),
  })
  if (reply && !reply.res) tell('error', 'Что-то сломалось', 'Не удалось зарегистрировать протокол')
  return reply?.res
}
