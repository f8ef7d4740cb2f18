/*
 * Moves a protocol through its statuses, one step at a time. The status lives in the lift's
 * `pstat`, while the signatures, the approver and `fgisid` live in the protocol's own record, so a
 * transition may write to both tables. `stepForward` and `stepBack` accept a target only if `next`
 * or `previous` names it for the current status. `add` and `isnull` bypass these two tables and
 * set the status directly.
 */
import {
  type Call,
  demandRight,
  type Firm,
  isAdministrator,
  noRight,
  numberOf,
  Refusal,
  takes,
  textOf,
  today,
} from '#server/authoring.ts'
import { Status } from '../codes.ts'
import { lifts } from '../requests/lifts.ts'
import { documentOf, keepDocument } from './documents.ts'
import type { EditCall } from './editing.ts'
import { kindFor } from './kinds.ts'
import { addNote } from './panels/notes.ts'
import { assessmentOf, liftOf, protocolOf, protocols, refusal } from './protocols.ts'
import { headerOf, recordOf } from './record.ts'

const next: Record<number, number> = {
  [Status.new]: Status.draft,
  [Status.draft]: Status.inWork,
  [Status.inWork]: Status.onApproval,
  [Status.onApproval]: Status.approved,
  [Status.approved]: Status.sent,
  [Status.sent]: Status.published,
}

/**
 * Sent and published protocols have no entry, so `stepBack` refuses them.
 */
const previous: Record<number, number> = {
  [Status.inWork]: Status.draft,
  [Status.onApproval]: Status.inWork,
  [Status.approved]: Status.onApproval,
  [Status.cancelled]: Status.draft,
}

const neededForWork = ['idnum', 'ltp', 'gp', 'speed', 'stops', 'ystart', 'scid', 'prorab', 'owner', 'uowner']
const lastDraftId = 10_000
/**
 * Clears the approver along with the signatures; the next approval sets `psucc` again.
 */
const unsigned = { psucc: 0, signs1: 0, signs2: 0, signps: 0, cert_status: 0, cert_info: {} }

const wrongStep = () => refusal('Из текущего статуса этот переход невозможен. Обновите страницу')

function demandAdministrator({ firm, uid }: Pick<Call, 'firm' | 'uid'>): void {
  if (!isAdministrator(firm, uid)) throw noRight('Это может сделать только администратор')
}

/** Creates the protocol. For one that exists it is a new date of the tests, and the work starts over. */
export const add = takes(['id', 'tdate'], (call) => {
  const { firm, fields } = call
  const { id, pstat } = liftOf(call)
  const tdate = lifts.fields.tdate.read(fields.tdate ?? '')
  if (!tdate) throw refusal('Не указана дата проведения измерений')
  if (pstat === Status.cancelled) throw refusal('Заявка на этот лифт снята')
  if (pstat >= Status.onApproval) demandAdministrator(call)
  firm.table(protocols).set(id, kindFor(assessmentOf(firm, id)))
  // `prnum` is not touched, so the protocol gets its old number again at the next approval.
  firm.table(lifts).change(id, { pstat: Status.new, tdate, pdate: '', has_act: 0 })
  keepDocument(firm, id, null)
  return { ok: true, res: recordOf(firm, id) }
})

export function stepForward(call: EditCall): void {
  const { firm, fields } = call
  const { id, status } = protocolOf(call)
  const pstat = numberOf(fields.status)
  // A page that shows an outdated status asks for a step that no longer follows, and is refused
  // here.
  if (next[status] !== pstat) throw wrongStep()
  if (pstat === Status.inWork) demandLiftData(firm, id)
  if (pstat === Status.onApproval && !documentOf(firm, id)) throw refusal('Протокол не заполнен')
  if (pstat === Status.onApproval && fields.pdate)
    firm.table(lifts).change(id, { pdate: textOf(fields.pdate) })
  if (pstat === Status.approved) approve(call)
  if (pstat === Status.sent) register(call)
  // Comes last, since `approve`, `register` and the checks above may throw, and the status must
  // then stay as it was.
  firm.table(lifts).change(id, { pstat })
}

function demandLiftData(firm: Firm, id: number): void {
  const header = headerOf(firm, id)
  // Only null counts as missing; a zero or an empty string passes. The names found go back with
  // the refusal.
  const fields = neededForWork.filter((name) => header[name] === null)
  const reply = { title: 'Ошибка', mess: 'Заполнена не вся информация о лифте', fields }
  if (fields.length) throw new Refusal(400, reply)
}

/** A number that was issued before stays reserved for its protocol. */
function approve(call: EditCall): void {
  const { firm, fields, uid } = call
  const { id, lift } = protocolOf(call)
  demandRight(call, 'approve')
  // The date in the request wins, then the stored one, then today. The comparison below works on
  // text, which needs dates written as year-month-day.
  const pdate = textOf(fields.pdate) || lift.pdate || today()
  if (pdate < lift.tdate) throw refusal('Дата утверждения не может быть раньше даты испытаний')
  firm.table(lifts).change(id, { pdate, prnum: lift.prnum || newNumber(firm, pdate) })
  // Makes the approver a signer too: `signersOf` reads `psucc` for the role `Approved`.
  firm.table(protocols).change(id, { psucc: uid })
}

function newNumber(firm: Firm, day: string): string {
  const year = `/${day.slice(2, 4)}`
  const issued = [...firm.table(lifts)].filter(({ prnum }) => prnum.endsWith(year))
  const lastIssued = Number(firm.note(`last number ${year}`) ?? 0)
  // The note remembers the highest number even if no lift carries it any more. With 14 noted and
  // 12/24 and 15/24 issued, the next is 16/24; a number that does not parse counts as 0.
  const number = Math.max(lastIssued, ...issued.map(({ prnum }) => Number.parseInt(prnum, 10) || 0)) + 1
  firm.writeNote(`last number ${year}`, number)
  return `${number}${year}`
}

function register(call: EditCall): void {
  const fgisid = numberOf(call.fields.fgisid)
  // The limit itself is refused: 10000 fails and 10001 passes.
  if (fgisid <= lastDraftId) throw refusal('Не корректный ID во ФГИС')
  call.firm.table(protocols).change(protocolOf(call).id, { fgisid })
}

export function stepBack(call: EditCall): void {
  const { firm, fields } = call
  const { id, status } = protocolOf(call)
  const pstat = numberOf(fields.BackStatus)
  if (previous[status] !== pstat) throw wrongStep()
  if (status === Status.cancelled) demandAdministrator(call)
  if (status >= Status.onApproval) demandRight(call, 'stBack')
  firm.table(protocols).change(id, unsigned)
  firm.table(lifts).change(id, { pstat })
}

/** The administrator's reset: the protocol is a draft again, and keeps its tables and its number. */
export const isnull = takes(['id'], (call) => {
  const { id } = protocolOf(call)
  demandAdministrator(call)
  // Unlike a step back, this also clears `fgisid`, and it asks for no particular status to start
  // from.
  call.firm.table(protocols).change(id, { ...unsigned, fgisid: 0 })
  call.firm.table(lifts).change(id, { pstat: Status.draft, pdate: '' })
  return { ok: true }
})

export const cancel = takes(['id', 'info'], (call) => {
  const { id, status } = protocolOf(call)
  // A protocol that is already on approval must be stepped back before it can be cancelled.
  if (status < Status.new || status >= Status.onApproval) throw wrongStep()
  addNote(call, id, `Протокол отменен: ${textOf(call.fields.info)}`)
  call.firm.table(lifts).change(id, { pstat: Status.cancelled })
  return { ok: true }
})
