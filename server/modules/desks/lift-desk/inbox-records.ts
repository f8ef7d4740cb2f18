/*
 * Defines the lift desk's two inboxes: appeals from outside channels and mechanics' answers about
 * their requests. Both lists hide settled records unless `allRequests` is ticked; an appeal is
 * settled once `num` is non-zero, a reply once `status` is. Place and request details are joined
 * in through the lift or request a record points at.
 */
import { date, entity, type Firm, flag, isTicked, number, reference, text } from '#server/authoring.ts'
import { sampleAppeals, sampleReplies } from '../requests/samples.ts'
import { houseColumns, staff } from '../served/houses.ts'
import { liftAddresses, servedLifts } from '../served/lifts.ts'

/**
 * Follows lift, served address and house in turn, with 0 standing in wherever a link is missing.
 * An unknown lift gives an empty `front_txt`, whereas a lift at entrance 0 gives "0".
 */
function placeColumns(firm: Firm, liftId: number) {
  const lift = firm.table(servedLifts).find(liftId)
  const house = houseColumns(firm, firm.table(liftAddresses).find(lift?.address_id ?? 0)?.address ?? 0)
  return { citydist: house.citydist, address_txt: house.short_address, front_txt: String(lift?.front ?? '') }
}

/** Requests for service from outside channels, which wait for a dispatcher. */
export const appeals = entity({
  path: 'maintenance/requests/us',
  actions: { list: 'rows' },
  fields: {
    num: number(), // of the request that it became; -1 when rejected
    rid: reference('maintenance/requests'),
    lift: reference('maintenance/elevators'),
    work: flag(),
    tp: number(), // who sent it
    name: text(),
    talkMe: text(),
    creatdat: date(),
    complaint: text(),
    comment: text(),
  },
  scopes: { allRequests: ({ num }, all) => isTicked(all) || !num },
  joins: ({ lift }, firm) => placeColumns(firm, lift),
  samples: sampleAppeals,
})

/** What mechanics have answered the robot about their requests. */
export const replies = entity({
  path: 'maintenance/requests/mc',
  actions: { list: 'rows' },
  fields: {
    status: number(),
    rid: reference('maintenance/requests'),
    staff: staff(),
    answer: text(),
    fin: flag(), // the work is finished
    outTime: date(),
    creatdat: date(),
    comment: text(),
  },
  scopes: { allRequests: ({ status }, all) => isTicked(all) || !status },
  // The table is named by its path because `requests.ts` imports this module, and importing
  // `liftRequests` from there would close a cycle.
  joins({ rid }, firm) {
    const {
      num = 0,
      begindat = '',
      complaint = '',
      address_id = 0,
    } = firm.table('maintenance/requests').find(rid) ?? { id: 0 }
    return { num, complaint, dat: begindat, address: address_id }
  },
  joinedAs: { address: reference('maintenance/address'), dat: date() },
  samples: sampleReplies,
})
