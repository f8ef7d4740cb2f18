/*
 * Describes the page of one served address for a desk: where its card is loaded from, how it is
 * titled and which tabs it has. The first tab draws the facts of the card, and the other three
 * embed lists that the desk supplies as functions. Those functions get the address only once the
 * card has loaded.
 */
import { html, nothing } from 'lit-html'
import { contractPage, counterpartyPage } from '#app/system/customers/public.ts'
import type { Embeddable } from '#lib/page/embed.ts'
import type { Crumb } from '#lib/page/header.ts'
import { panel } from '#lib/page/panel.ts'
import { type Fact, facts } from '#lib/record/fact-list.ts'
import * as fact from '#lib/record/facts.ts'
import { listTab, type RecordPageOptions } from '#lib/record/record-page.ts'
import { fromDB } from '#lib/text/dates.ts'
import type { DeskName } from '../desk.ts'
import { staffLink } from '../links.ts'
import type { AddressCard, House } from './record.ts'

/**
 * What differs between desks. The functions build their lists on demand for the address at hand,
 * so one set of parts serves every address.
 */
interface AddressCardParts {
  desk: DeskName
  name: string
  crumbs: Crumb[]
  /** Its lifts or intercoms. */
  units: { title: string; list(house: House): Embeddable }
  requests(id: number): Embeddable
  complaints(id: number): Embeddable
}

/**
 * The contract is shown only within a customer. A client_id of 0, null or undefined gives false,
 * and an agree_id of 0 leaves just the link to the customer.
 */
const customer = ({ client_id, client_name, agree_id, agree_num, agree_sign }: AddressCard) =>
  Number(client_id) > 0 &&
  html`<a href=${counterpartyPage(client_id)}>${client_name}</a>
    ${Number(agree_id) > 0 ? html`договор №<a href=${contractPage(agree_id)}>${agree_num}</a> от ${fromDB(agree_sign)}` : nothing}`

/**
 * The field holds the id, and its twin with the ending "_txt" holds the name: "foreman" links to
 * the id in foreman and shows foreman_txt. An id that isn't positive gives the red note that
 * nobody is assigned.
 */
const person = (field: 'foreman' | 'mechanic', label: string) =>
  fact.custom<AddressCard>(field, label, (card) =>
    Number(card[field]) > 0
      ? html`<a href=${staffLink(card[field])}>${card[`${field}_txt`]}</a>`
      : html`<span class="text-danger">Не закреплен</span>`,
  )

export const addressFacts: Fact<AddressCard>[] = [
  fact.text('address_txt', 'Адрес:'),
  fact.text('ids_txt', 'ОДС:'),
  fact.custom('client', 'Заказчик:', customer),
  fact.custom('front', 'Подъездов:', ({ front }) => Number(front) || undefined),
  person('foreman', 'Производитель работ:'),
  person('mechanic', 'Электромеханик:'),
  fact.text('comment', 'Комментарий:', { optional: true }),
]

/**
 * Cuts a card down to the id and short name, the same shape that the dialog for adding several
 * units accepts as its house.
 */
export const houseOf = ({ id, address_short }: AddressCard): House => ({ id, name: address_short })

export const addressCard = ({
  desk,
  name,
  crumbs,
  units,
  requests,
  complaints,
}: AddressCardParts): RecordPageOptions<AddressCard> => ({
  path: `${desk}/address/info`,
  missing: { text: 'Адрес не найден', goTo: `#/${desk}` },
  name,
  icon: 'fas fa-city',
  crumbs,
  title: ({ address_short }) => address_short,
  description: ({ address_txt }) => address_txt,
  // The units list gets the house with its name, while requests and complaints need only the id.
  tabs: (address, card) => [
    { id: 'list-address-info', title: 'Информация', content: panel('', facts(address, addressFacts)) },
    listTab(units.title, units.list(houseOf(address)), card, { id: 'list-elevators' }),
    listTab('Заявки', requests(address.id), card, { id: 'list-requests' }),
    listTab('Жалобы', complaints(address.id), card, { id: 'list-complaints' }),
  ],
})
