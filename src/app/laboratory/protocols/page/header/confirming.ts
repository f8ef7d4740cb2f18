import { html } from 'lit-html'
import { confirmed } from '#lib/dialog/question.ts'
import type { Form } from '#lib/form/form.ts'
import type { Visit } from '#lib/visit.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { merged, type ProtocolRecord } from '../../record.ts'
import type { RunningKind } from '../../running-kind.ts'
import type { FieldName } from './fields.ts'
import { captionOf } from './values.ts'

/** Asks before a new value takes what people have entered in these tables. */
export const confirmsChange = (visit: Visit, caption: string | undefined, tables: string[]) =>
  visit.keep(confirmed({ title: `Сменить: ${caption}?`, yes: 'Сменить', no: 'Отмена', ...lossOf(tables) }))

const lossOf = (tables: string[]) => ({
  text: html`Будут потеряны отметки и записи, сделанные вручную:<br />${tables.join(', ')}`,
  danger: true,
  outside: false,
})

/** Asks before a new value of the header takes what people have entered in the tables. */
export const confirmsLoss = (protocol: OpenProtocol, name: FieldName) => async (form: Form) => {
  // What another page has saved since this one last looked would be lost, too.
  await protocol.saving.look()
  const { kind, record, visit } = protocol
  const tables = await kind?.losesWith(merged(record, { [name]: form.values[name] }), record)
  return !tables?.length || confirmsChange(visit, captionOf(name), tables)
}

/** The header may have changed while its tables were on their way: then it is asked about now. */
export async function mayFollow(
  { record, visit }: OpenProtocol,
  kind: RunningKind,
  before: ProtocolRecord,
): Promise<boolean> {
  const tables = record === before ? [] : await kind.losesWith(record, before)
  if (!tables.length) return true
  const question = { title: 'Данные лифта изменились', yes: 'Обновить таблицы', no: 'Оставить как есть' }
  return visit.keep(confirmed({ ...question, ...lossOf(tables) }))
}
