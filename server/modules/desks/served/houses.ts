import { entity, type Firm, number, type RecordOf, Refusal, reference, text } from '#server/authoring.ts'
import { fullAddress, streetAddress } from '#server/samples/houses.ts'
import { addresses } from '../../addresses/addresses.ts'
import type { DeskName } from '../codes.ts'
import { sampleOffices } from './samples.ts'

/** What lists and cards show of an entry of the address directory. */
export function houseColumns(firm: Firm, address: number) {
  const house = firm.table(addresses).find(address)
  return {
    city: house?.city_with_type ?? '',
    citydist: house?.city_district_with_type || (house?.city_with_type ?? ''),
    address_txt: house ? fullAddress(house) : '',
    short_address: house ? streetAddress(house) : '',
    street: house?.street_with_type ?? '',
    house: house?.house ?? '',
  }
}

/** The same, for the house of a lift or an intercom. */
export function unitColumns(firm: Firm, addresses: string, { address_id }: { address_id: number }) {
  const address = Number(firm.table(addresses).find(address_id)?.address ?? 0)
  return { address, ...houseColumns(firm, address) }
}

export const unitJoinedAs = { address: reference('system/kladr') }

export const staff = () => reference('system/users')

/** Who looks after a house, a lift or an intercom, and for whom. */
export const careFields = {
  foreman: staff(),
  mechanic: staff(),
  client: reference('customers'),
  agreement: reference('customers/contracts'),
  comment: text(),
}

export const servedAddressFields = (desk: DeskName) => ({
  address: reference('system/kladr'),
  front: number(), // how many entrances
  ids: reference(`${desk}/ids`), // the local dispatch office
  ...careFields,
  dop1: text(),
  dop2: text(),
  dop3: text(),
  dopn: text(),
})

export type ServedAddress = RecordOf<ReturnType<typeof servedAddressFields>>

/** How both desks show a served address. */
export const servedAddressLook = {
  caption: ({ address }: ServedAddress, firm: Firm) => houseColumns(firm, address).short_address,
  entry: ({ address }: ServedAddress, firm: Firm) => ({ hint: houseColumns(firm, address).citydist }),
  joins: ({ address }: ServedAddress, firm: Firm) => houseColumns(firm, address),
  search: ['address', 'citydist', 'ids', 'foreman', 'mechanic', 'client', 'comment'],
}

/** Local dispatch offices; each desk keeps its own list. */
const officesOf = (desk: DeskName) =>
  entity({
    path: `${desk}/ids`,
    actions: { list: 'rows', info: 'res' },
    fields: {
      ids: text(), // its name or number
      full_address: reference('system/kladr'),
      phone: text(),
      phone2: text(),
      viber: text(),
      telegram: text(),
      icq: text(),
      comment: text(),
    },
    caption: ({ ids }) => ids,
    joins({ full_address }, firm) {
      const house = houseColumns(firm, full_address)
      return { ...house, address: house.short_address, full_address_txt: house.address_txt }
    },
    check({ ids }) {
      if (!ids.trim()) throw new Refusal(400, { mess: 'Укажите название ОДС', field: 'ids' })
    },
    samples: sampleOffices,
  })

export const offices = { maintenance: officesOf('maintenance'), intercom: officesOf('intercom') }
