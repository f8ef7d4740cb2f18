/*
 * Assembles the lift desk: its tables, its request handlers and what it pushes to dispatchers.
 * Adding and editing read the lift's own fields here and leave the rest to the shared saving
 * functions, which get `liftDesk` to know where to work. The edit form doubles as the form of a
 * mechanic's reply and then settles that reply as well. Between calls, the heartbeat sends the
 * counters and any request that has just run past its deadline.
 */
import {
  defineModule,
  type Firm,
  isAdministrator,
  isTicked,
  noRight,
  now,
  numberOf,
  russianDate,
  takes,
  textOf,
  today,
} from '#server/authoring.ts'
import { ReplyStatus, RequestType } from '../codes.ts'
import { crewDuties } from '../duty/records.ts'
import { announce, commandsOf, isOpen } from '../requests/desk.ts'
import { messagesAbout, sendMessage, sentMessages } from '../requests/messages.ts'
import { personRecord } from '../requests/people.ts'
import { cardReply, foundByNumber, knownCaller, searchHit } from '../requests/reading.ts'
import { cardFields, demandAddress, momentOf, saveCard, takeRequest } from '../requests/saving.ts'
import { offices } from '../served/houses.ts'
import { crews, liftAddresses, servedLifts, stopCodes } from '../served/lifts.ts'
import { liftHelper } from './helper.ts'
import { appeals, replies } from './inbox-records.ts'
import { inboxHandlers, settleReply } from './inboxes.ts'
import { parsedMessage, typeOfComplaint } from './parser.ts'
import { coordinates, isPlanned, liftColumns, liftDesk, liftRequests, newlyOverdue } from './requests.ts'

const add = takes(
  ['edit', 'rtype', 'rrname', 'rphone', 'address_id', 'front', 'lift', 'begindat', 'complaint', 'add_more'],
  (call) => {
    const { front, lift, complaint } = call.fields
    const address_id = demandAddress(liftDesk, call, 'address_id')
    // The dispatcher does not send a type; it is guessed from the complaint's wording. "Застрял"
    // gives `stuck` and `work` 0, so the lift counts as standing, while other texts give
    // `technical` and `work` 1.
    const typecomplaint = typeOfComplaint(textOf(complaint))
    const work = Number(typecomplaint !== RequestType.stuck)
    return takeRequest(
      liftDesk,
      call,
      { address_id, front: numberOf(front), lift: numberOf(lift) },
      { typecomplaint, work },
    )
  },
)

/** Saves the card or, with `mcid`, the form of a staff reply. */
const edit = takes([...cardFields, 'lift', 'isWork', 'isOut', 'outtime', 'ids_num', 'mcid'], (call) => {
  const { lift, isWork, isOut, outtime, ids_num, mcid } = call.fields
  // With `isOut` ticked, the release time is the one entered, or the current moment if none can be
  // read. Unticked, it becomes an empty string, which clears an earlier release.
  const ofCard = {
    lift: numberOf(lift),
    ids_num: textOf(ids_num),
    outtime: isTicked(isOut) ? momentOf(outtime) || now() : '',
  }
  // The reply's form changes the release time only when it sends one. Its lift and `ids_num` are
  // not passed on, since `ofCard` would overwrite them with whatever that form lacks.
  const ofReply = outtime ? { outtime: momentOf(outtime) } : {}
  // The card is saved before the reply is settled, so if saving throws, the reply stays in the
  // inbox.
  const reply = saveCard(liftDesk, call, { work: Number(isTicked(isWork)), ...(mcid ? ofReply : ofCard) })
  if (mcid) settleReply(call, numberOf(mcid), ReplyStatus.used)
  return reply
})

/**
 * The crew is found through the address's `emergency` field. With no such address or crew the
 * answer is `{ id: 0 }`, without a name or mechanics.
 */
function crewRecord(firm: Firm, addressId: number) {
  const crew = firm.table(crews).find(firm.table(liftAddresses).find(addressId)?.emergency ?? 0)
  if (!crew) return { id: 0 }
  const { id, sname: name, telegram, comments: comment } = crew
  // Only duties dated today count, and the dates are compared as they stand, so `dat` must have
  // the same form as the result of `today()`.
  const mechanics = firm
    .table(crewDuties)
    .pointingAt('eid', id)
    .filter(({ dat }) => dat === today())
    .map(({ mechanic }) => mechanic)
  return { id, name, telegram, comment, data: { Сегодня: mechanics.map((one) => personRecord(firm, one)) } }
}

const info = takes(['id'], ({ fields, firm }) => {
  const request = firm.table(liftRequests).find(numberOf(fields.id))
  if (!request) return {}
  const card = cardReply(liftDesk, firm, request)
  // Extends the shared card with the lift's state. `isOut` is derived from the release time (1 if
  // there is one, otherwise 0), and a request without a lift has no `elevator`.
  return {
    ...card,
    request: { ...card.request, isWork: request.work, isOut: Number(Boolean(request.outtime)) },
    elevator: request.lift
      ? { id: request.lift, txt: firm.captionOf(servedLifts.path, request.lift) }
      : undefined,
    emergency: crewRecord(firm, request.address_id),
  }
})

const returnToWork = takes(['id'], (call) => {
  const { fields, firm, uid } = call
  if (!isAdministrator(firm, uid)) throw noRight('Вернуть заявку в работу может только администратор')
  const request = firm.table(liftRequests).find(numberOf(fields.id))
  // An open or unknown request is left alone and answered with `ok: false`, so repeating the call
  // does not announce the request twice.
  if (!request || isOpen(request)) return { ok: false }
  // The end, who closed it and when are cleared together, or the request would be open and still
  // carry traces of its closing. The stop code and the answer are not touched.
  firm.table(liftRequests).change(request.id, { enddat: '', closeBy: 0, closeTime: '' })
  announce(liftDesk, call, 'add', request.id)
  return { ok: true }
})

const onMaps = takes(['isWork', 'notWork', 'plane'], ({ fields, firm }) => {
  const places: Record<number, { info: object; data: object[] }> = {}
  // The spread makes a new array, so reversing it in place does not disturb the table.
  for (const request of [...firm.table(liftRequests)].filter(isOpen).reverse()) {
    const { id, begindat, front, complaint, address_id, work } = request
    // Each request answers to exactly one checkbox. A planned one depends on `plane` whatever its
    // `work` says; the others depend on `isWork` when the lift runs and on `notWork` when it
    // stands.
    if (!isTicked(isPlanned(request) ? fields.plane : work ? fields.isWork : fields.notWork)) continue
    const { geo_lat: lat, geo_lon: lon } = coordinates(firm, address_id)
    const { liftType: elevator, capacity } = liftColumns(firm, request.lift)
    const front_l = firm.table(servedLifts).find(request.lift)?.front_l ?? ''
    // Requests are grouped by address. The first one creates the entry with the coordinates, and
    // later ones at the same address only add to `data`.
    places[address_id] ??= { info: { lat, lon }, data: [] }
    places[address_id].data.push({ id, begindat, front, front_l, elevator, capacity, complaint })
  }
  return places
})

export default defineModule({
  entities: [
    liftAddresses,
    servedLifts,
    offices.maintenance,
    crews,
    stopCodes,
    liftRequests,
    appeals,
    replies,
    sentMessages,
  ],
  everybodyMay: ['maintenance/helper'],
  handlers: {
    'maintenance/helper': liftHelper,
    'maintenance/requests/add': add,
    'maintenance/requests/edit': edit,
    'maintenance/requests/info': info,
    'maintenance/requests/return': returnToWork,
    'maintenance/requests/onMaps': onMaps,
    'maintenance/requests/phone': takes(['phone'], ({ fields, firm }) =>
      knownCaller(liftDesk, firm, textOf(fields.phone)),
    ),
    'maintenance/requests/searchByNum': takes(['num', 'numIDS', 'num_id'], ({ fields, firm }) =>
      foundByNumber(liftDesk, firm, fields).map((request) => ({
        ...searchHit(liftDesk, firm, request),
        typecomplaint: request.typecomplaint,
        outtime: russianDate(request.outtime),
      })),
    ),
    'maintenance/requests/robot': takes(['NotSendInfo', 'showMore', 'text', 'action'], ({ fields, firm }) =>
      parsedMessage(firm, textOf(fields.text)),
    ),
    'maintenance/requests/sendMess': sendMessage(liftDesk),
    'maintenance/requests/sendMessInfo': takes(['id'], ({ fields, firm }) => {
      const res = messagesAbout(liftDesk, firm, numberOf(fields.id)).map(({ sdate, send_to }) => ({
        sdate,
        send_to,
      }))
      // The count is taken from the same list that is returned, so the two agree.
      return { count: res.length, res }
    }),
    ...inboxHandlers,
  },
  session: ({ firm }) => ({
    sets: { badges: { mt_requests: [...firm.table(liftRequests)].filter(isOpen).length } },
  }),
  // `newlyOverdue` looks back two minutes. A passenger stuck for 31 minutes is pushed, because 31
  // exceeds the limit of 30 and 29 does not; at 33 minutes the request was already overdue two
  // minutes ago and is left out.
  heartbeat: (firm) => [liftDesk.counters(firm), ...newlyOverdue(firm)],
  pushesFor: { 'maintenance/requests/list': [...commandsOf(liftDesk), 'request_edit', 'fromStaff_edit'] },
})
