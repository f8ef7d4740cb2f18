/*
 * Answers the lookups behind the lift desk's form: feeds for its pickers, checks on a chosen
 * address or lift, and queries that fill in fields or list a lift's requests. Requests and
 * addresses are read through `liftDesk`, lifts straight from their own table, and captions turn
 * ids into text for display. Nothing here changes a record. `toIntercom` translates a place into
 * the intercom desk's records, so that a call can be handed over to that desk.
 */
import { type Firm, matching, numberOf, takes } from '#server/authoring.ts'
import { liftTypeFeed } from '../../value-lists.ts'
import { complaintQueries } from '../complaints/helper.ts'
import {
  addressFeed,
  deskHelper,
  handOffFields,
  recordFeed,
  staffFeed,
  stuffContacts,
  unitFeeds,
} from '../helper.ts'
import { isOpen } from '../requests/desk.ts'
import { mechanicEntries } from '../requests/people.ts'
import { intercomAddresses, intercoms } from '../served/intercoms.ts'
import { liftAddresses, servedLifts, stopCodes } from '../served/lifts.ts'
import { minutesSince } from '../time.ts'
import { type LiftRequest, liftDesk } from './requests.ts'

const liftsAt = (firm: Firm, address: number) => firm.table(servedLifts).pointingAt('address_id', address)

const addressText = (firm: Firm, id: number) => firm.captionOf(liftAddresses.path, id)

/** Minutes for which a closed request counts as recent. */
const recently = 7 * 24 * 60

/**
 * Gives open and closed requests the same base columns. A closed one also gets its end, the name
 * of its stop code in place of the number, and `fresh`.
 */
function listEntry(firm: Firm, request: LiftRequest) {
  const { id, num, begindat, rtype, typecomplaint, work, complaint, answer, comments, enddat } = request
  const entry = { id, num, begindat, rtype, typecomplaint, work, complaint, answer, comments }
  const stopcode = liftDesk.stopCodeName(firm, request.stopcode)
  // `recently` is 10080 minutes, so a request closed three days ago (4320) is fresh and one closed
  // eight days ago (11520) is not.
  return enddat ? { ...entry, enddat, stopcode, fresh: minutesSince(enddat) < recently } : entry
}

export const liftHelper = deskHelper({
  feeds: {
    addresses: addressFeed(liftDesk),
    ...unitFeeds(servedLifts.path),
    chief: staffFeed('Начальник участка'),
    foreman: staffFeed('Прораб'),
    ids: recordFeed({ of: 'maintenance/ids' }),
    emergency: recordFeed({ of: 'maintenance/emergency' }),
    lifttype: recordFeed(liftTypeFeed),
    mechanic: { takes: ['null'], entries: (...asked) => mechanicEntries('Электромеханик', ...asked) },
    stopCode: { entries: (firm, asked, typed) => matching({ of: stopCodes.path }, asked, typed, firm) },
  },

  checks: {
    // One lift in service is enough for the address to pass. An address without lifts is refused
    // too, because `some` on an empty list is false.
    address: (firm, id) =>
      liftsAt(firm, id).some(({ actual }) => actual) ? undefined : 'Адрес снят с обслуживания',
    // An unknown id is refused like a lift out of service, since both leave `actual` falsy.
    elevator: (firm, id) =>
      firm.table(servedLifts).find(id)?.actual ? undefined : 'Лифт снят с обслуживания',
  },

  queries: {
    stuffContacts,
    ...complaintQueries('maintenance'),

    getInfo: takes(['type', 'id', 'address', 'front'], ({ fields, firm }) => {
      // The id is taken from the record found, so an unknown address gives an empty answer. The
      // entrance is merely echoed as a number and not compared with the address.
      const address = liftDesk.address(firm, numberOf(fields.address))?.id
      return address
        ? { address, address_txt: addressText(firm, address), front: numberOf(fields.front) }
        : {}
    }),

    selectElevator: takes(['type', 'id'], ({ fields, firm }) => {
      const lift = firm.table(servedLifts).find(numberOf(fields.id))
      if (!lift) return {}
      const { id, address_id, front } = lift
      const title = firm.captionOf(servedLifts.path, id)
      return { id, title, address_id, address_txt: addressText(firm, address_id), front }
    }),

    selectRequest: takes(['type', 'id'], ({ fields, firm }) => {
      const request = liftDesk.requests(firm).find(numberOf(fields.id))
      // Only an open request may fill the form; a closed or unknown one gives an empty object.
      if (!request || !isOpen(request)) return {}
      const { id, address_id, front, lift } = request
      const title = firm.captionOf(servedLifts.path, lift)
      return { id, address_id, address_txt: addressText(firm, address_id), front, lift, title }
    }),

    onElevator: takes(['type', 'id'], ({ fields, firm }) => {
      const id = numberOf(fields.id)
      // Reversed once, before the split, so that the open and the closed list run in the same
      // order.
      const requests = liftDesk.requests(firm).pointingAt('lift', id).toReversed()
      return {
        comment: firm.table(servedLifts).find(id)?.comment,
        list: requests.filter(isOpen).map((request) => listEntry(firm, request)),
        closed: requests.filter(({ enddat }) => enddat).map((request) => listEntry(firm, request)),
      }
    }),

    toIntercom: takes([...handOffFields], ({ fields, firm }) => {
      // Addresses of the two desks have different ids and share only the house in `address`, so
      // the way leads from the lift address to the house and from there to the intercom address.
      const house = liftDesk.address(firm, numberOf(fields.address))?.address ?? 0
      const [address] = firm.table(intercomAddresses).pointingAt('address', house)
      if (!address) return {}
      const there = firm.table(intercoms).pointingAt('address_id', address.id)
      // Here `front` is an entrance number, compared with the entrance of each intercom at the
      // address. If none matches, the address is still returned and `intercom` stays undefined for
      // the dispatcher to choose.
      return {
        address: address.id,
        intercom: there.find(({ front }) => front === numberOf(fields.front))?.id,
      }
    }),
  },
})
