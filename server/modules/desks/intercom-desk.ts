/*
 * Runs the dispatchers' desk for intercom faults: the request table, the lookups behind its form,
 * and the handlers that take, edit, find and show requests. The `desk` object is the hub: it tells
 * the shared saving, reading and messaging functions which table, addresses and stop codes to work
 * with, so several handlers do little more than pass it on. A new request goes through `add` into
 * `requests`, and the open count derived from that table goes out with the heartbeat and whenever
 * the working list is read.
 */
import {
  defineModule,
  entity,
  matching,
  numberOf,
  reference,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { RequestType } from './codes.ts'
import { complaintQueries } from './complaints/helper.ts'
import {
  addressFeed,
  deskHelper,
  handOffFields,
  recordFeed,
  staffFeed,
  stuffContacts,
  unitFeeds,
} from './helper.ts'
import {
  commandsOf,
  type Desk,
  type DeskRequest,
  isOpen,
  requestColumns,
  requestFields,
} from './requests/desk.ts'
import { sendMessage } from './requests/messages.ts'
import { mechanicEntries } from './requests/people.ts'
import { cardReply, foundByNumber, knownCaller, searchHit } from './requests/reading.ts'
import { sampleIntercomRequests } from './requests/samples.ts'
import { callerOf, cardFields, demandAddress, saveCard, takeRequest } from './requests/saving.ts'
import { offices } from './served/houses.ts'
import { intercomAddresses, intercoms } from './served/intercoms.ts'
import { liftAddresses } from './served/lifts.ts'

const stopCodeNames: Record<number, string> = {
  1: 'Профилактика',
  2: 'Ремонт доводчика Замена доводчика',
  3: 'Ремонт ЭМЗ',
  4: 'Ремонт вызывной панели',
  5: 'Ремонт АУ',
  6: 'Монтажные работы',
  7: 'Ремонт двери',
  100: 'Ошибочная заявка',
}

const desk: Desk<DeskRequest & { intercom: number; flat: string; cod: string }> = {
  name: 'intercom',
  command: 'dispatcher_intercom',
  // `requests` is declared further down and itself uses `desk`, so the table is reached inside a
  // function that runs after both exist. Reading it directly here would fail while the module
  // loads.
  requests: (firm) => firm.table(requests),
  address: (firm, id) => firm.table(intercomAddresses).find(id),
  // Names come from the constant above and are the same for every firm. A code that is not listed
  // gives an empty string.
  stopCodeName: (_firm, code) => stopCodeNames[code] ?? '',
  counters: (firm) => ({
    cmd: 'dispatcher_intercom_info',
    actual: [...firm.table(requests)].filter(isOpen).length,
  }),
}

const tabs: Record<string, (request: DeskRequest) => boolean> = {
  IntercomWorkingList: isOpen,
  IntercomFinishedList: (request) => !isOpen(request),
}

const requests = entity({
  path: 'intercom/requests',
  actions: {
    // Reading the working list also pushes the open count, addressed with the caller's `uid`. The
    // reply itself passes through unchanged.
    list(reply, { fields, firm, push, uid }): object {
      if (fields.tab === 'IntercomWorkingList') push(desk.counters(firm), uid)
      return reply
    },
  },
  fields: {
    ...requestFields('intercom'),
    intercom: reference('intercom/intercom'),
    flat: text(),
    cod: text(),
  },
  scopes: {
    // A tab without a predicate filters nothing: the lookup gives undefined and `?? true` keeps
    // the row. A predicate's own `false` survives, since `??` replaces only null and undefined.
    tab: (request, tab) => tabs[textOf(tab)]?.(request) ?? true,
    // An empty address lets every request through, so the same list serves both the whole desk and
    // one address.
    address: ({ address_id }, address) => !address || address_id === numberOf(address),
  },
  order: 'num desc',
  search: ['num', 'citydist', 'address_id', 'complaint', 'rrname', 'rphone', 'mechanic', 'comments'],
  joins: (request, firm) => requestColumns(desk, request, firm),
  samples: sampleIntercomRequests,
})

const helper = deskHelper({
  feeds: {
    addresses: addressFeed(desk),
    intercoms: {
      takes: ['address'],
      // Offers just the intercoms of the address already chosen in the form, so that choice has to
      // reach this feed as `address`.
      entries: (firm, asked, typed) =>
        matching(
          { of: intercoms.path, where: (one) => one.address_id === numberOf(asked.address) },
          asked,
          typed,
          firm,
        ),
    },
    ...unitFeeds(intercoms.path),
    foreman: staffFeed('Начальник службы'),
    ids: recordFeed({ of: offices.intercom.path }),
    mechanic: { takes: ['null'], entries: (...asked) => mechanicEntries('Мастер домофонов', ...asked) },
  },

  checks: {
    // A check gives the text of the objection, or undefined when there is none. A non-zero status
    // means the address is out of service; an id that is not found has no status and therefore
    // passes.
    address: (firm, id) =>
      firm.table(intercomAddresses).find(id)?.status ? 'Адрес снят с обслуживания' : undefined,
    // The value checked as `front` is the id of an intercom record, not the number of an entrance.
    front: (firm, id) => (firm.table(intercoms).find(id)?.status ? 'Домофон снят с обслуживания' : undefined),
  },

  queries: {
    stuffContacts,
    ...complaintQueries('intercom'),

    getInfo: takes(['type', 'id', 'address', 'intercom'], ({ fields, firm }) => {
      const intercom = firm.table(intercoms).find(numberOf(fields.intercom))
      // The address of a known intercom wins over the one sent with the call, so the pair in the
      // answer cannot disagree. If neither is found, both spreads below add nothing and the answer
      // is an empty object.
      const address = intercom?.address_id ?? desk.address(firm, numberOf(fields.address))?.id
      return {
        ...(address && { address, address_txt: firm.captionOf(intercomAddresses.path, address) }),
        ...(intercom && { intercom: intercom.id, intercom_txt: firm.captionOf(intercoms.path, intercom.id) }),
      }
    }),

    selectRequest: takes(['type', 'id'], ({ fields, firm }) => {
      const request = firm.table(requests).find(numberOf(fields.id))
      // A closed request is answered like an unknown one, with an empty object, so the form cannot
      // be filled from it.
      if (!request || !isOpen(request)) return {}
      const { id, address_id: address, intercom, flat, cod, rphone, rrname, rtype } = request
      const address_txt = firm.captionOf(intercomAddresses.path, address)
      const intercom_txt = firm.captionOf(intercoms.path, intercom)
      return { id, address, address_txt, intercom, intercom_txt, flat, cod, rphone, rrname, rtype }
    }),

    onFront: takes(['type', 'id'], ({ fields, firm }) => {
      // Closed requests are dropped before counting, so `count` equals the length of `list`.
      // `toReversed` copies, which leaves `open` in table order.
      const open = firm.table(requests).pointingAt('intercom', numberOf(fields.id)).filter(isOpen)
      return { count: open.length, list: open.toReversed() }
    }),

    toElevator: takes([...handOffFields], ({ fields, firm }) => {
      // The two desks keep separate address records that meet only in the house they point at. If
      // intercom address 5 has `address` 40, the lift address wanted is the one whose `address` is
      // also 40; the first match is taken.
      const house = desk.address(firm, numberOf(fields.address))?.address ?? 0
      const [address] = firm.table(liftAddresses).pointingAt('address', house)
      // `fields.front` holds an intercom's id here, and the lift desk gets that intercom's
      // entrance number instead. Without a lift address for the house the answer is empty.
      return address
        ? { address: address.id, front: firm.table(intercoms).find(numberOf(fields.front))?.front }
        : {}
    }),
  },
})

const add = takes(
  [
    'edit',
    'rtype',
    'rrname',
    'rphone',
    'address',
    'intercom',
    'flat',
    'cod',
    'begindat',
    'complaint',
    'add_more',
  ],
  (call) => {
    const { fields, firm } = call
    // The entrance is copied from the intercom's record, not read from the form. An intercom that
    // is not found leaves both values at 0.
    const { id: intercom = 0, front = 0 } = firm.table(intercoms).find(numberOf(fields.intercom)) ?? {}
    const place = { address_id: demandAddress(desk, call, 'address'), intercom, front }
    const flat = { flat: textOf(fields.flat), cod: textOf(fields.cod) }
    return takeRequest(
      desk,
      call,
      { ...place, ...flat, ...callerOf(call) },
      { typecomplaint: RequestType.technical },
    )
  },
)

export default defineModule({
  entities: [intercomAddresses, intercoms, offices.intercom, requests],
  everybodyMay: ['intercom/helper'],
  handlers: {
    'intercom/helper': helper,
    'intercom/requests/add': add,
    'intercom/requests/edit': takes(cardFields, (call) => saveCard(desk, call)),
    'intercom/requests/info': takes(['id'], ({ fields, firm }) => {
      const request = firm.table(requests).find(numberOf(fields.id))
      if (!request) return {}
      const { address, ...card } = cardReply(desk, firm, request)
      // Joins the parts that have a value: entrance 3 adds "подъезд 3" after a comma, while
      // entrance 0 is falsy and is filtered out together with its comma.
      const short = [address.short, request.front && `подъезд ${request.front}`].filter(Boolean).join(', ')
      return { ...card, address: { ...address, short, flat: request.flat } }
    }),
    'intercom/requests/phone': takes(['phone'], ({ fields, firm }) =>
      knownCaller(desk, firm, textOf(fields.phone)),
    ),
    'intercom/requests/searchByNum': takes(['num', 'numIDS'], ({ fields, firm }) =>
      foundByNumber(desk, firm, fields).map((request) => searchHit(desk, firm, request)),
    ),
    'intercom/requests/sendMess': sendMessage(desk),
  },
  heartbeat: (firm) => [desk.counters(firm)],
  pushesFor: { 'intercom/requests/list': commandsOf(desk) },
})
