/*
 * Builds two pages from one address card: the full one with lifts, requests and complaints, and a
 * short one with just the lifts.
 */
import { addressCard, addressFacts, houseOf } from '#app/desks/served/address-card.ts'
import { recordPage } from '#lib/record/record-page.ts'
import { complaints } from '../complaints/page.ts'
import { dispatcher } from '../dispatcher/desk.ts'
import { addressCrumbs, liftsAt } from './lifts.ts'

const card = addressCard({
  desk: 'maintenance',
  name: 'Обслуживаемый адрес',
  crumbs: addressCrumbs,
  units: { title: 'Лифты', list: liftsAt },
  requests: dispatcher.onAddress,
  complaints: complaints.onAddress,
})

export default recordPage(card)

/** The address with nothing but its lifts, for adding more of them. */
export const liftsPage = recordPage({
  ...card,
  tabs: undefined,
  facts: addressFacts,
  // `houseOf` turns the address record into what `liftsAt` needs to list the lifts of that house.
  content: (address, page) => page.embed(liftsAt(houseOf(address))),
})
