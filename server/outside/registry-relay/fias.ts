/*
 * Plays the federal address register: it turns each address of the firm into a chain of linked
 * records and searches them by level and parent. A caller walks down the tree by passing the id of
 * a found record as the parent of the next search. The record list goes through the firm's cache
 * under a single key.
 */
import type { Firm } from '../../engine/firm.ts'
import { listOf, recordOf, type SentRecord, textOf } from '../../http/fields.ts'
import { addresses } from '../../modules/addresses/addresses.ts'
import { notInRegister } from '../../modules/addresses/resolve.ts'
import { seedOf } from '../../samples/random.ts'

type Address = Record<keyof typeof addresses.fields, string>

const levels = { region: 1, area: 3, city: 4, settlement: 6, street: 7, house: 8 }

/** An address from its region down, as records of the federal register. A city may be its own region. */
export function registerChain(address: Address) {
  // The order from region to house matters, as each record hangs on the one before it. If region
  // and city are both "г Москва", only the region record is made and the streets hang on that.
  const names: [keyof typeof levels, string][] = [
    ['region', address.region_with_type],
    ['area', address.area_with_type],
    ['city', address.city_with_type === address.region_with_type ? '' : address.city_with_type],
    ['settlement', address.settlement_with_type],
    ['street', address.street_with_type],
    [
      'house',
      address.qc_house === notInRegister ? '' : [address.house, address.block].filter(Boolean).join(' к '),
    ],
  ]
  // Carried from one step of the map to the next. Empty levels are filtered out first, so a street
  // without a settlement gets the city as its parent.
  let parentId = ''
  return names
    .filter(([, offname]) => offname)
    .map(([part, offname]) => {
      // The parent's id goes into the seed, so streets of the same name in two cities are seeded
      // differently.
      const record = { id: seedOf(parentId + offname).toString(16), offname, aolevel: levels[part], parentId }
      parentId = record.id
      return { part, record }
    })
}

/**
 * Addresses that share a street repeat its record, and the map by id keeps one of each.
 */
const register = (firm: Firm) =>
  firm.cached('federal address register', () => {
    const records = [...firm.table(addresses)].flatMap(registerChain).map(({ record }) => record)
    return [...new Map(records.map((record) => [record.id, record])).values()]
  })

/** Answers a search by `attrs`; one that names no level asks for houses. */
export function searchRegister(firm: Firm, { attrs }: SentRecord) {
  const conditions = Object.values(attrs ?? []).map((attr) => recordOf(attr))
  const asked = (name: string) => conditions.find((attr) => attr.name === name)?.value
  const level = Number(textOf(asked('aolevel'))) || levels.house
  const [parent = ''] = listOf(asked('parentId'))
  return { items: register(firm).filter(({ aolevel, parentId }) => aolevel === level && parentId === parent) }
}
