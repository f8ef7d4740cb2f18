/*
 * Stores how a counterparty's system is linked, and shows or saves it through one handler. The
 * server, comment and files live in a record under the counterparty's own id, while sync_tp stays
 * on the customer, so both tables are read for 'info' and written on saving.
 */
import {
  attachmentFields,
  entity,
  isTicked,
  numberOf,
  Refusal,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { filesAfterSave } from '#server/engine/records/attachments.ts'

/** How a counterparty's own system is linked with ours; a record has its counterparty's id. */
export const syncParameters = entity({
  path: 'customers/sync',
  actions: { download: true },
  fields: { server: text(), comment: text() },
  attachments: true,
})

export const sync = takes(['id', 'action', 'sync_tp', 'server', 'comment', ...attachmentFields], (call) => {
  const { fields, firm } = call
  const counterparty = firm.table('customers').find(numberOf(fields.id))
  if (!counterparty) throw new Refusal(404, { title: 'Ошибка', mess: 'Контрагент не найден' })
  const { id, sync_tp } = counterparty
  const table = firm.table(syncParameters.path)
  if (fields.action === 'info') return { res: { ...table.shown(id), id, sync_tp } }
  // Attachment fields that were not sent become empty strings, so filesAfterSave receives each of
  // them.
  const sent = Object.fromEntries(attachmentFields.map((name) => [name, fields[name] ?? '']))
  // The previous record is read while the new one is being built, before set replaces it.
  table.set(id, {
    server: textOf(fields.server),
    comment: textOf(fields.comment),
    ...filesAfterSave(syncParameters, { ...call, fields: sent }, table.find(id)),
  })
  firm.table('customers').change(id, { sync_tp: Number(isTicked(fields.sync_tp)) })
  return { ok: true, id }
})
