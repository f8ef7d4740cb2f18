/*
 * Makes the endpoints that read, add, edit and delete an entity's records; each pairs a handle
 * with an unknown that reports undeclared names. Adding and editing share one path: read the sent
 * values, work out the files, run the entity's check, store, and reply through saved. An edit is
 * read as a grid cell, a whole form or just the fields sent, depending on the request and the
 * entity's edit action.
 */
import { listOf, numberOf, type SentRecord, textOf } from '../../http/fields.ts'
import type { Call, Endpoint, Entity, Row } from '../definition/definitions.ts'
import { blankRecord, type Field, type Values } from '../definition/field-kinds.ts'
import { takesOnly } from '../definition/takes.ts'
import { attachmentFields, filesAfterSave } from './attachments.ts'
import { shownRecord, shownRow } from './shown.ts'

export const info = (entity: Entity): Endpoint => ({
  handle(call) {
    const shown = call.firm.table(entity.path).shown(numberOf(call.fields.id))
    const shape = entity.actions.info
    if (!shown) return {}
    // A function builds the reply itself, 'res' wraps the record, and any other shape sends it
    // bare.
    if (typeof shape === 'function') return shape(shown, call)
    return shape === 'res' ? { res: shown } : shown
  },
  unknown: takesOnly(['id'], entity),
})

export const add = (entity: Entity): Endpoint => ({
  handle(call) {
    const table = call.firm.table(entity.path)
    // The order matters: each part overrides those before it, so sent values replace initial ones.
    const record = {
      ...blankRecord(entity.fields),
      ...entity.initially?.(call),
      ...sentForm(entity, call.fields),
      ...filesAfterSave(entity, call),
    }
    entity.check?.({ ...record, id: 0 }, call)
    return saved(entity, call, table.add(record), undefined)
  },
  unknown: ({ fields }) => unknownFields(entity, Object.keys(fields)),
})

export const edit = (entity: Entity): Endpoint => ({
  handle(call) {
    const table = call.firm.table(entity.path)
    const id = numberOf(call.fields.id)
    // Here a missing or zero id means a new record, and the reply's action is 'add'.
    if (!id && entity.addsByEdit) return add(entity).handle(call)
    const before = table.find(id)
    if (!before) return { error: 1, title: 'Ошибка', mess: 'Запись не найдена' }
    const values = { ...sentValues(entity, call), ...filesAfterSave(entity, call, before) }
    // The check gets the merged record, so it can compare sent values with stored ones.
    entity.check?.({ ...before, ...values }, call)
    return saved(entity, call, table.change(before.id, values) ?? before, before)
  },
  unknown({ fields }) {
    // In a cell edit the column's name is the text in field: id=1&field=owner&val=8 looks up owner
    // and id.
    const { field, val: _val, NoErr: _isGroupEdit, ...others } = fields
    return unknownFields(
      entity,
      isCell(fields) ? [textOf(field), ...Object.keys(others)] : Object.keys(fields),
    )
  },
})

export const remove = (entity: Entity): Endpoint => ({
  handle({ fields, firm }) {
    // One request can delete several records; the table passes over ids it doesn't have.
    for (const id of listOf(fields.id)) firm.table(entity.path).remove(Number(id))
    return { ok: true, action: 'delete' }
  },
  unknown: takesOnly(['id'], entity),
})

/** The "add another" tick box is sent with the form. */
const formFields = ['id', 'addmore', 'addMore']

function unknownFields({ path, fields, attachments, alsoTakes = [] }: Entity, names: string[]): string[] {
  const known = [
    ...Object.keys(fields),
    ...formFields,
    ...alsoTakes,
    ...(attachments ? attachmentFields : []),
  ]
  return names
    .filter((name) => !known.includes(name))
    .map((name) => `field "${name}": name it in fields (or alsoTakes) of the entity ${path}`)
}

function saved(entity: Entity, call: Call, record: Row, before: Row | undefined) {
  entity.saved?.(record, call, before)
  const table = call.firm.table(entity.path)
  // Fetched again in case the saved hook changed the record further.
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

/**
 * An empty val still counts, so a cell can be cleared.
 */
const isCell = ({ field, val }: SentRecord) => textOf(field) !== '' && val !== undefined

function sentValues(entity: Entity, { fields: sent, isMultipart }: Call): Values {
  if (isCell(sent)) return read(entity, { [textOf(sent.field)]: sent.val ?? '' })
  const { edit } = entity.actions
  // For other kinds of edit, a field that wasn't sent keeps its stored value.
  const isForm = edit === 'form' || (edit === 'formIfMultipart' && isMultipart)
  return isForm ? sentForm(entity, sent) : read(entity, sent)
}

/** Browsers leave out unticked boxes and empty lists of a form. */
function sentForm(entity: Entity, sent: SentRecord): Values {
  const leftOut = Object.entries(entity.fields).filter(([, field]) => isLeftOutWhenEmpty(field))
  // Empty values go first so that sent ones replace them. A mailbox form with only a name also
  // sets isOpen to 0 and days to [].
  return { ...Object.fromEntries(leftOut.map(([name, field]) => [name, field.empty])), ...read(entity, sent) }
}

const isLeftOutWhenEmpty = ({ kind }: Field) => ['flag', 'references', 'list'].includes(kind)

function read(entity: Entity, sent: SentRecord): Values {
  const values: Values = {}
  for (const [name, value] of Object.entries(sent)) {
    const field = entity.fields[name]
    // Clients get secrets as empty text and may send them back that way, so empty means unchanged.
    const keepsSecret = field?.secret && value === ''
    if (field && !keepsSecret) values[name] = field.read(value)
  }
  return values
}
