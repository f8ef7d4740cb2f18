import { html } from 'lit-html'
import { confirmed } from '#lib/dialog/question.ts'
import type { Form } from '#lib/form/form.ts'
import type { Visit } from '#lib/visit.ts'
import type { OpenProtocol } from '../../open-protocol.ts'
import { merged } from '../../record.ts'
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
  const { kind, record, visit } = protocol
  const tables = await kind?.losesWith(merged(record, { [name]: form.values[name] }), record)
  return !tables?.length || confirmsChange(visit, captionOf(name), tables)
}
