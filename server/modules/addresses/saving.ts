/*
 * Adds and edits directory addresses. Both handlers get their parts from `sentAddress`, which
 * merges the picked suggestion with typed parts and refuses an address without a house or one that
 * exists already. An edit changes either the address or its building site text, not both.
 */
import { type Call, numberOf, Refusal, type SentRecord, takes, textOf } from '#server/authoring.ts'
import { addresses } from './addresses.ts'
import { type AddressParts, findAddress, notInRegister, partsOf, partsOfText } from './resolve.ts'

const addressFields = ['fulladdress', 'address', 'region', 'city', 'street', 'house']

/** The picked record, in which typed parts replace its own. */
function sentAddress({ fields, firm }: Call<Partial<SentRecord>>, ownId = 0): AddressParts {
  const picked = partsOf(fields.address)
  const parts = 'house' in fields ? withTypedParts(picked, fields) : picked
  if (!parts.house)
    throw new Refusal(400, {
      mess: 'Укажите адрес с номером дома',
      field: 'house' in fields ? 'house' : 'fulladdress',
    })
  const twin = findAddress(firm, parts)
  // An edited entry may match itself. For a new one `ownId` is 0, so any match is refused.
  if (twin && twin.id !== ownId)
    throw new Refusal(400, { mess: 'Такой адрес уже есть', field: 'fulladdress' })
  return parts
}

function withTypedParts(
  picked: AddressParts,
  { region, city, street, house: number }: Partial<SentRecord>,
): AddressParts {
  // The parser expects something before the house number, so `-,` stands in for the street: "12
  // корп. 2" gives house 12 and block 2.
  const { house, block } = partsOfText(`-, ${textOf(number)}`)
  const isPickedHouse = house === picked.house && block === picked.block
  return {
    ...picked,
    region_with_type: textOf(region),
    city_with_type: textOf(city),
    street_with_type: textOf(street),
    ...(!isPickedHouse && { house: house || textOf(number), block, qc_house: notInRegister }),
  }
}

export const addAddress = takes(addressFields, (call) => ({
  ok: true,
  id: call.firm.table(addresses).add(sentAddress(call)).id,
}))

export const editAddress = takes(['id', 'uni_address', ...addressFields], (call) => {
  const table = call.firm.table(addresses)
  const before = table.find(numberOf(call.fields.id))
  if (!before) throw new Refusal(200, { mess: 'Адрес не найден' })
  const { uni_address } = call.fields
  // `partsOf` empties fields that weren't sent, so the site text has to be put back when the
  // address changes.
  const values =
    uni_address === undefined
      ? { ...sentAddress(call, before.id), uni_address: before.uni_address }
      : { uni_address: textOf(uni_address) }
  table.change(before.id, values)
  return { ok: true, id: before.id }
})
