/*
 * Builds the card of one served house for the intercom desk. The shared address card supplies the
 * page, and this desk plugs in its own intercom list, requests and complaints for that house.
 */
import { addressCard } from '#app/desks/served/address-card.ts'
import { recordPage } from '#lib/record/record-page.ts'
import { complaints } from '../complaints/page.ts'
import { dispatcher } from '../dispatcher/desk.ts'
import { intercomsAt } from './lists.ts'

export default recordPage(
  addressCard({
    desk: 'intercom',
    name: 'Домофоны на обслуживании',
    crumbs: [
      { a: '#/system', n: 'Компания' },
      { a: '#/intercom/addresses', n: 'Домофоны' },
    ],
    units: { title: 'Домофоны', list: intercomsAt },
    requests: dispatcher.onAddress,
    complaints: complaints.onAddress,
  }),
)
