/*
 * Makes the handlers that read, add, edit and delete an entity's records. An add or edit turns
 * sent fields into field values, lets the entity's check stop it by throwing, stores the result
 * and replies through saved. For an edit, sentValues first decides whether a cell, one field or a
 * whole form was sent.
 */
import { numberOf, type SentRecord, textOf } from '../http/fields.ts'
import { filesAfterSave } from './attachments.ts'
import type { Call, Entity, Handler, Row } from './definitions.ts'
import type { Field, Values } from './fieldKinds.ts'
import { shownRecord, shownRow } from './shown.ts'

export const info =
  (entity: Entity): Handler =>
  ({ fields, firm }) => {
    const table = firm.table(entity.path)
    const record = table.find(numberOf(fields.id))
    if (!record) return {}
    const shown = shownRecord(record, table, firm)
    return { ...shown, res: shown }
  }

export const add =
  (entity: Entity): Handler =>
  (call) => {
    const table = call.firm.table(entity.path)
    // Later parts win: blanks, initial values, the form, then files. As sentForm fills in left-out
    // boxes and lists, initially can't preset those.
    const record = {
      ...blank(entity),
      ...entity.initially?.(call),
      ...sentForm(entity, call.fields),
      ...filesAfterSave(entity, call),
    }
    // The table gives out the id later, so the check sees 0.
    entity.check?.({ ...record, id: 0 }, call)
    return saved(entity, call, table.add(record), undefined)
  }

/** Takes a whole form, a single field, or a grid's cell as `field`, `id`, `val`. */
export const edit =
  (entity: Entity): Handler =>
  (call) => {
    const table = call.firm.table(entity.path)
    const before = table.find(numberOf(call.fields.id))
    if (!before) return { error: 1, title: 'Ошибка', mess: 'Запись не найдена' }
    const values = { ...sentValues(entity, call.fields), ...filesAfterSave(entity, call, before) }
    entity.check?.({ ...before, ...values }, call)
    return saved(entity, call, table.change(before.id, values) ?? before, before)
  }

export const remove =
  (entity: Entity): Handler =>
  ({ fields, firm }) => {
    const id = numberOf(fields.id)
    firm.table(entity.path).remove(id)
    return { ok: true, id, action: 'delete' }
  }

function saved(entity: Entity, call: Call, record: Row, before: Row | undefined) {
  const { firm } = call
  entity.saved?.(record, call, before)
  const table = firm.table(entity.path)
  // Read again, so the reply includes what the entity's saved hook may have changed in the table.
  const stored = table.find(record.id) ?? record
  return {
    ok: true,
    id: record.id,
    res: shownRecord(stored, table, firm),
    rows: [shownRow(stored, table, firm)],
    action: before ? 'edit' : 'add',
    ...entity.savedReply?.(stored, call),
  }
}

function sentValues(entity: Entity, sent: SentRecord): Values {
  const cell = textOf(sent.field)
  if (cell && sent.val !== undefined) return read(entity, { [cell]: sent.val })
  // One known field besides id is a single change: id=1&limit=7 touches only limit. With two known
  // fields the request counts as a form, and the boxes and lists it lacks are emptied.
  const named = Object.keys(sent).filter((name) => name !== 'id' && name in entity.fields)
  return named.length === 1 ? read(entity, sent) : sentForm(entity, sent)
}

/** A browser leaves out unticked boxes and empty lists of a form. */
function sentForm(entity: Entity, sent: SentRecord): Values {
  const leftOut = Object.entries(entity.fields).filter(([, field]) => isLeftOutWhenEmpty(field))
  return { ...Object.fromEntries(leftOut.map(([name, field]) => [name, field.empty])), ...read(entity, sent) }
}

const isLeftOutWhenEmpty = ({ kind }: Field) => ['flag', 'references', 'list'].includes(kind)

function read(entity: Entity, sent: SentRecord): Values {
  const values: Values = {}
  for (const [name, value] of Object.entries(sent)) {
    const field = entity.fields[name]
    const keepsSecret = field?.secret && value === ''
    // An empty secret is skipped, so an edit keeps the stored one. Names that the entity has no
    // field for are dropped.
    if (field && !keepsSecret) values[name] = field.read(value)
  }
  return values
}

const blank = (entity: Entity) =>
  Object.fromEntries(Object.entries(entity.fields).map(([name, field]) => [name, field.empty]))
