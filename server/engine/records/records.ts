import { listOf, numberOf, type SentRecord, textOf } from '../../http/fields.ts'
import type { Call, Entity, Handler, Row } from '../definition/definitions.ts'
import { blankRecord, type Field, type Values } from '../definition/field-kinds.ts'
import { filesAfterSave } from './attachments.ts'
import { shownRecord, shownRow } from './shown.ts'

export const info =
  (entity: Entity): Handler =>
  ({ fields, firm }) => {
    const shown = firm.table(entity.path).shown(numberOf(fields.id))
    return shown ? { ...shown, res: shown } : {}
  }

export const add =
  (entity: Entity): Handler =>
  (call) => {
    const table = call.firm.table(entity.path)
    const record = {
      ...blankRecord(entity.fields),
      ...entity.initially?.(call),
      ...sentForm(entity, call.fields),
      ...filesAfterSave(entity, call),
    }
    entity.check?.({ ...record, id: 0 }, call)
    return saved(entity, call, table.add(record), undefined)
  }

/** Takes a whole form, a single field, or a grid's cell as `field`, `id`, `val`. A form without an id is a new record. */
export const edit =
  (entity: Entity): Handler =>
  (call) => {
    const table = call.firm.table(entity.path)
    const id = numberOf(call.fields.id)
    if (!id) return add(entity)(call)
    const before = table.find(id)
    if (!before) return { error: 1, title: 'Ошибка', mess: 'Запись не найдена' }
    const values = { ...sentValues(entity, call), ...filesAfterSave(entity, call, before) }
    entity.check?.({ ...before, ...values }, call)
    return saved(entity, call, table.change(before.id, values) ?? before, before)
  }

export const remove =
  (entity: Entity): Handler =>
  ({ fields, firm }) => {
    for (const id of listOf(fields.id)) firm.table(entity.path).remove(Number(id))
    return { ok: true, action: 'delete' }
  }

function saved(entity: Entity, call: Call, record: Row, before: Row | undefined) {
  entity.saved?.(record, call, before)
  const table = call.firm.table(entity.path)
  const stored = table.find(record.id) ?? record
  return {
    ok: true,
    id: record.id,
    res: shownRecord(stored, table),
    rows: [shownRow(stored, table)],
    action: before ? 'edit' : 'add',
    ...entity.savedReply?.(stored, call),
  }
}

/** More values than this are a form, however they were sent. */
const mostSingleValues = 4

/** Whole forms come as multipart, or URL-encoded where a form sends a record along. */
function sentValues(entity: Entity, { fields: sent, isMultipart }: Call): Values {
  const cell = textOf(sent.field)
  if (cell && sent.val !== undefined) return read(entity, { [cell]: sent.val })
  const named = Object.keys(sent).filter((name) => name !== 'id' && name in entity.fields)
  return isMultipart || named.length > mostSingleValues ? sentForm(entity, sent) : read(entity, sent)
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
    if (field && !keepsSecret) values[name] = field.read(value)
  }
  return values
}
