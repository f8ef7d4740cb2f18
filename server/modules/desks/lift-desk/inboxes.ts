/*
 * Handles the lift desk's inboxes: it shows an appeal or a mechanic's reply with its context and
 * settles it. An appeal either joins an existing request, becomes a new one or is cancelled; a
 * reply is marked with a status. `waitingAppeal` guards both ways of settling an appeal, and the
 * two settle functions then change the record and push it with fresh counters, so other screens
 * follow.
 */
import { type Call, type Firm, numberOf, Refusal, takes, textOf } from '#server/authoring.ts'
import { users } from '../../staff/users.ts'
import { ReplyStatus, RequestType, rejectedAppeal } from '../codes.ts'
import { announce, isOpen } from '../requests/desk.ts'
import { addRequest } from '../requests/saving.ts'
import { liftAddresses, servedLifts } from '../served/lifts.ts'
import { appeals, replies } from './inbox-records.ts'
import { typeOfComplaint } from './parser.ts'
import { type LiftRequest, liftColumns, liftDesk } from './requests.ts'

/**
 * Settling needs only these two parts of a call, which lets other modules pass their own call to
 * `settleReply`.
 */
type Pushing = Pick<Call, 'firm' | 'push'>

/**
 * How many closed requests an appeal is shown with; open ones are not limited.
 */
const closedOffered = 3

/**
 * A given `addressId` takes precedence over the lift's own address, even when it is 0, as `??`
 * skips only null and undefined. An unknown lift gives zeros.
 */
function placeParts(firm: Firm, liftId: number, addressId?: number) {
  const { address_id = 0, front = 0 } = firm.table(servedLifts).find(liftId) ?? {}
  const { liftType, capacity } = liftColumns(firm, liftId)
  const id = addressId ?? address_id
  return {
    address: { id, name: firm.captionOf(liftAddresses.path, id) },
    elevator: { id: liftId, front, type: liftType, capacity },
  }
}

/**
 * An appeal waits while `num` is 0. A request's number and the -1 of a rejection are both truthy,
 * so an appeal settled either way is refused here and cannot be settled twice.
 */
function waitingAppeal(firm: Firm, id: number) {
  const appeal = firm.table(appeals).find(id)
  if (appeal && !appeal.num) return appeal
  throw new Refusal(200, { title: 'Ошибка', mess: 'Обращение уже обработано' })
}

function settleAppeal(
  { firm, push }: Pushing,
  id: number,
  outcome: { num: number; rid?: number; comment?: string },
) {
  // The change comes first because both the pushed record and the counters are read back from the
  // table.
  firm.table(appeals).change(id, outcome)
  push({ cmd: 'request_edit', data: firm.table(appeals).shown(id) })
  push(liftDesk.counters(firm))
}

/**
 * Returns false and pushes nothing when `change` reports that no record was changed. The edit form
 * and the ignore handler both settle replies through here.
 */
export function settleReply({ firm, push }: Pushing, id: number, status: number): boolean {
  if (!firm.table(replies).change(id, { status })) return false
  push({ cmd: 'fromStaff_edit', data: firm.table(replies).shown(id) })
  push(liftDesk.counters(firm))
  return true
}

const offered = ({ id, num, begindat, enddat, complaint }: LiftRequest) => ({
  id,
  num,
  begindat,
  enddat,
  complaint,
})

export const inboxHandlers = {
  'maintenance/requests/us/info': takes(['id'], ({ fields, firm }) => {
    const appeal = firm.table(appeals).find(numberOf(fields.id))
    if (!appeal) return {}
    const { id, creatdat, complaint, name, work, num, rid, talkMe, lift } = appeal
    // Reversed before filtering, so the closed requests kept by `slice` are those nearest the end
    // of the table.
    const requests = liftDesk.requests(firm).pointingAt('lift', lift).toReversed()
    return {
      request: { id, date: creatdat, complaint, name, work, num, rid, talkMe },
      ...placeParts(firm, lift),
      open: requests.filter(isOpen).map(offered),
      close: requests
        .filter(({ enddat }) => enddat)
        .slice(0, closedOffered)
        .map(offered),
    }
  }),

  'maintenance/requests/us/insert': takes(['id', 'rid', 'complaint'], (call) => {
    const { fields, firm } = call
    // Checked before anything is written, so a refused appeal leaves neither a new request nor an
    // added comment behind.
    const { id, lift, work, tp, name, creatdat } = waitingAppeal(firm, numberOf(fields.id))
    const complaint = textOf(fields.complaint)
    const joined = liftDesk.requests(firm).find(numberOf(fields.rid))
    // Joining keeps the request's own complaint and adds the appeal's text as a further line of
    // comments. Empty comments are filtered out, so the text does not begin with a blank line.
    if (joined) {
      const comments = [joined.comments, `Обращение: ${complaint}`].filter(Boolean).join('\n')
      liftDesk.requests(firm).change(joined.id, { comments })
      announce(liftDesk, call, 'edit', joined.id)
    }
    const { address_id, front } = firm.table(servedLifts).find(lift) ?? {}
    // `addRequest` runs only when there is no request to join. The appeal's creation time is
    // passed as `begindat`, the field deadlines are counted from, so time spent in the inbox
    // counts towards them.
    const request =
      joined ??
      addRequest(liftDesk, call, {
        ...{ address_id, front, lift, work, complaint },
        ...{ rtype: tp, rrname: name, begindat: creatdat, typecomplaint: typeOfComplaint(complaint) },
      })
    // Has to come last: the appeal stores the number and id of the request, which a new one gets
    // only on being added.
    settleAppeal(call, id, { num: request.num, rid: request.id })
    return { ok: true, new: !joined, id: request.id }
  }),

  'maintenance/requests/us/cancel': takes(['id', 'comment'], (call) => {
    const { id } = waitingAppeal(call.firm, numberOf(call.fields.id))
    settleAppeal(call, id, { num: rejectedAppeal, comment: textOf(call.fields.comment) })
    return { ok: true }
  }),

  'maintenance/requests/mc/info': takes(['id'], ({ fields, firm }) => {
    const reply = firm.table(replies).find(numberOf(fields.id))
    const request = reply && liftDesk.requests(firm).find(reply.rid)
    // A reply whose request cannot be found gives an empty answer, as does an unknown reply.
    if (!reply || !request) return {}
    const { id, num, begindat, complaint, work, typecomplaint, answer, stopcode } = request
    const { phone, whatsapp, telegaurl, talkme } = firm.table(users).find(reply.staff) ?? {}
    // The address comes from the request, not from its lift. The release time is filled in only
    // for a stuck passenger; for other complaints it is an empty string.
    return {
      request: {
        ...{ id, num, date: begindat, complaint, work, typecomplaint, answer },
        ...{ stopCode: stopcode, stopCode_txt: liftDesk.stopCodeName(firm, stopcode) },
      },
      answer: {
        ...{ id: reply.id, date: reply.creatdat, fin: reply.fin, answer: reply.answer },
        name: firm.captionOf(users.path, reply.staff),
        outTime: typecomplaint === RequestType.stuck ? reply.outTime : '',
        contact: { phone, whatsapp, telegram: telegaurl, talkme },
      },
      ...placeParts(firm, request.lift, request.address_id),
    }
  }),

  'maintenance/requests/mc/ignore': takes(['id'], (call) => ({
    ok: settleReply(call, numberOf(call.fields.id), ReplyStatus.ignored),
  })),
}
