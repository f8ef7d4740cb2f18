/*
 * Applies one edit call to a protocol: it stores the test document, moves the status, or writes
 * header fields. The document branch replies at once. The other two compare the header before and
 * after the change and return the difference, so the caller also learns of side effects. Rights
 * depend on the protocol's status, and administrators pass these checks.
 */
import {
  type Call,
  isAdministrator,
  isRecord,
  noRight,
  Refusal,
  type Sent,
  takes,
  textOf,
  type Values,
} from '#server/authoring.ts'
import { Status } from '../codes.ts'
import { lifts } from '../requests/lifts.ts'
import { keepDocument } from './documents.ts'
import { stepBack, stepForward } from './lifecycle.ts'
import { protocolOf, protocols, refusal } from './protocols.ts'
import { headerOf, partyFields, staffFields } from './record.ts'

/** What is fixed once the work has begun. */
const liftData = [
  ...['gost', 'wparams', 'ex_date', 'idnum', 'gp', 'speed', 'stops', 'ystart'],
  ...['ltp', 'maindrive', 'grounding', 'freq', 'door', 'has_lp', 'mr', 'factory'],
]

/** What is fixed once the protocol is approved. */
const conditions = ['temp', 'hum', 'pressure', ...partyFields]

/**
 * These names are both the fields that the endpoint takes and the ones that editField may write,
 * so each must exist in the fields of protocols or of lifts.
 */
const headerFields = [...liftData, ...conditions, ...staffFields, 'prnum', 'pdate']
const numbers = ['temp', 'hum', 'pressure', 'gp', 'speed', 'stops', 'ystart']

/** A representative goes with his firm. */
const representativeOf: Record<string, string> = { scid: 'prorab', owner: 'uowner' }

export type EditCall = Call<Partial<Record<string, Sent>>>

/** One path for the test document, a header field and a change of the status. */
export const edit = takes(['id', 'pdata', 'status', 'BackStatus', 'fgisid', ...headerFields], (call) => {
  const { firm, fields } = call
  const { id } = protocolOf(call)
  if (fields.pdata !== undefined) return saveDocument(call)
  // Must be read before any change below, as the reply is worked out against it.
  const before = headerOf(firm, id)
  const named = headerFields.filter((name) => name in fields)
  // A status change takes precedence: header fields sent along with it are not written by
  // editField, but the whole call is handed to the step.
  if (fields.BackStatus !== undefined) stepBack(call)
  else if (fields.status !== undefined) stepForward(call)
  else for (const name of named) editField(call, name)
  // A field that was sent is returned even if its value stayed the same; others only when they
  // changed. gost counts as one of the others, so sending the same gost again returns nothing for
  // it.
  const upd = Object.entries(headerOf(firm, id)).filter(
    ([name, value]) =>
      (named.includes(name) && name !== 'gost') || JSON.stringify(value) !== JSON.stringify(before[name]),
  )
  return { ok: true, upd: Object.fromEntries(upd) }
})

export function saveDocument(call: EditCall) {
  const { firm, uid, fields } = call
  const { id, status } = protocolOf(call)
  if (status >= Status.approved && !isAdministrator(firm, uid))
    throw noRight('Утвержденный протокол может изменить только администратор')
  // Broken JSON and valid JSON that is not a record end in the same refusal, and the stored
  // document stays as it was.
  const document = parsed(textOf(fields.pdata))
  if (!isRecord(document)) throw refusal('Данные протокола повреждены')
  keepDocument(firm, id, document)
  return { ok: true }
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

function editField(call: EditCall, name: string): void {
  const { firm, uid, fields } = call
  const { id, status } = protocolOf(call)
  const sent = fields[name] ?? ''
  // Lift data locks as soon as the status passes draft, conditions only from approved on. Both
  // comparisons rely on the numeric order of Status.
  if (liftData.includes(name) && status > Status.draft && !isAdministrator(firm, uid))
    throw refusal('Информацию о лифте корректировать нельзя: протокол уже в работе')
  if (conditions.includes(name) && status >= Status.approved && !isAdministrator(firm, uid))
    throw refusal('Протокол уже утвержден')
  // Number('') is 0, so clearing a numeric field passes here, while "12,5" with a comma gives NaN
  // and is refused.
  if (numbers.includes(name) && Number.isNaN(Number(sent)))
    throw new Refusal(400, { title: 'Ошибка', mess: 'Нужно указать число', field: name })
  // Protocol numbers are unique across all lifts. The protocol's own row is left out so that it
  // can be saved again, and an empty number may repeat.
  if (name === 'prnum' && sent && [...firm.table(lifts)].some((one) => one.prnum === sent && one.id !== id))
    throw refusal('Такой номер протокола уже есть')

  // A header field lives in one of two tables that share the protocol's id; protocols wins if both
  // declare the name.
  const {
    path,
    fields: kinds,
  }: { path: string; fields: Record<string, { read(sent: Sent): Values[string] }> } =
    name in protocols.fields ? protocols : lifts
  const table = firm.table(path)
  const value = kinds[name]!.read(sent)
  // Leaving here on an equal value matters: otherwise saving the same owner again would reset
  // uowner to 0, and the same gost would wipe the test document.
  if (value === table.find(id)?.[name]) return
  const representative = representativeOf[name]
  table.change(id, { [name]: value, ...(representative && { [representative]: 0 }) })
  // The document belongs to the former gost, so it is replaced by null.
  if (name === 'gost') keepDocument(firm, id, null)
}
