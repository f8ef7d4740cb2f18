import { html } from 'lit-html'
import { confirmed } from '../../../../../lib/dialog/question.ts'
import type { Form } from '../../../../../lib/form/form.ts'
import { isFilled } from '../../document/document.ts'
import { merged } from '../../record.ts'
import type { ProtocolPage } from '../protocol-page.ts'
import type { FieldName } from './fields.ts'
import { captionOf } from './values.ts'

/** Asks before a new value of the header takes what people have entered in the tables. */
export const confirmsLoss = (page: ProtocolPage, name: FieldName) => async (form: Form) => {
  const { protocol } = page
  // Until the tables are there, nobody can tell what they would lose.
  if (isFilled(protocol.document)) await page.loadKind()
  const next = merged(protocol.record, { [name]: form.values[name] })
  const tables = (await protocol.kind?.losesWith(next)) ?? []
  if (!tables.length) return true
  return protocol.visit.keep(
    confirmed({
      title: `Сменить: ${captionOf(name)}?`,
      text: html`Будут потеряны отметки и записи, сделанные вручную:<br />${tables.join(', ')}`,
      yes: 'Сменить',
      danger: true,
      no: 'Отмена',
    }),
  )
}
