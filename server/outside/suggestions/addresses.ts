/*
 * Builds a register of addresses at four levels and picks from it what a request's bounds and
 * places allow. Houses come first, from the firm's samples and a generator; streets, cities and
 * regions are then derived by blanking the narrower fields. The list is built once and runs from
 * regions down to houses. Matching the typed text is left to the caller.
 */
import { recordOf, type SentRecord, textOf } from '../../http/fields.ts'
import { sampleAddresses } from '../../modules/addresses/samples.ts'
import { fullAddress, type House, house } from '../../samples/houses.ts'
import { Random, seedOf } from '../../samples/random.ts'
import { once, times } from '../../samples/records.ts'
import type { Suggestion } from './suggestion.ts'

type Address = Suggestion<Record<string, string | null>>

/**
 * Kept as one-digit strings, which compare in the same order as the numbers would; `addressesFor`
 * relies on that.
 */
const levels = { region: '1', area: '3', city: '4', settlement: '6', street: '7', house: '8' }

/**
 * Takes the names from the wider to the narrower. A street is passed together with its city, so
 * that streets of the same name in two cities are told apart.
 */
const registerId = (...names: string[]) => seedOf(names.join()).toString(16)

/**
 * Drops the first word and the space after it: "г Москва" becomes "Москва". A name of one word
 * stays whole.
 */
const withoutType = (name: string) => name.replace(/^\S+ /, '')

/**
 * The block and its type are null together when a house has no block.
 */
export function houseSuggestion(parts: House): Address {
  const value = fullAddress(parts)
  return {
    value,
    unrestricted_value: `${parts.postal_code}, ${value}`,
    data: {
      ...parts,
      city: withoutType(parts.city_with_type),
      street: withoutType(parts.street_with_type),
      house_type: 'д',
      block_type: parts.block ? 'к' : null,
      block: parts.block || null,
      region_fias_id: registerId(parts.region_with_type),
      city_fias_id: registerId(parts.city_with_type),
      street_fias_id: registerId(parts.city_with_type, parts.street_with_type),
      fias_level: levels.house,
    },
  }
}

/** Each level is the one below it without these fields. */
const widenings: [level: string, dropped: string[]][] = [
  [levels.street, ['house', 'house_type', 'block', 'block_type']],
  [levels.city, ['street', 'street_with_type', 'street_fias_id', 'city_district_with_type']],
  [levels.region, ['city', 'city_with_type', 'city_fias_id']],
]

/**
 * The dropped fields become null instead of disappearing, so an address has the same keys at every
 * level. The result has no `unrestricted_value`.
 */
function widened({ data }: Address, level: string, dropped: string[]): Address {
  const wider: Address['data'] = {
    ...data,
    ...Object.fromEntries(dropped.map((name) => [name, null])),
    fias_level: level,
  }
  // The set merges a city that is its own region, so "г Москва" is written once.
  const names = new Set([wider.region_with_type, wider.city_with_type, wider.street_with_type])
  return { value: [...names].filter(Boolean).join(', '), data: wider }
}

/**
 * Of addresses with the same text the last one wins, but it keeps the place of the first.
 */
const distinct = (addresses: Address[]) => [...new Map(addresses.map((one) => [one.value, one])).values()]

/** Regions, cities, streets, then the firm's houses and others in the same streets. */
const register = once(() => {
  // The fixed seed gives the same generated houses at every start.
  const random = new Random(9)
  // Samples with `uni_address` are skipped, and the id and the house check are stripped from the
  // rest.
  const registered = sampleAddresses().flatMap(({ id: _id, qc_house: _check, uni_address, ...parts }) =>
    uni_address ? [] : parts,
  )
  // Starts with the houses alone; the wider levels are put in front of them.
  const byLevel = [distinct([...registered, ...times(600, () => house(random))].map(houseSuggestion))]
  // Each pass widens the level that the previous pass put in front, so `widenings` must go from
  // street to region. Many houses shrink to one street, hence the second `distinct`.
  for (const [level, dropped] of widenings)
    byLevel.unshift(distinct(byLevel[0]!.map((one) => widened(one, level, dropped))))
  return byLevel.flat()
})

/**
 * A missing bound or an unknown level name gives `undefined`.
 */
const levelOf = (bound: SentRecord[string] | undefined) =>
  Object.entries(levels).find(([name]) => name === textOf(recordOf(bound).value))?.[1]

/** The addresses within a request's bounds and places; with bounds they are named by their last part only. */
export function addressesFor(asked: SentRecord): Address[] {
  const [from, to] = [levelOf(asked.from_bound), levelOf(asked.to_bound)]
  // Each place is a set of field and value pairs. An address must match all pairs of at least one
  // place, for instance a `city_fias_id` taken from an earlier answer; without places nothing is
  // excluded.
  const places = Object.values(recordOf(asked.locations)).map((place) => Object.entries(recordOf(place)))
  const isWithin = ({ data }: Address) =>
    !places.length || places.some((place) => place.every(([name, id]) => data[name] === id))
  const found = register().filter(isWithin)
  // Bounds count only as a pair: if either is missing, all levels stay and the texts remain whole.
  if (!from || !to) return found
  // Bounds from city to street keep levels 4 to 7. There "г Москва, ул Лесная" is offered as "ул
  // Лесная", with the whole text moved to `unrestricted_value`.
  return found
    .filter(({ data }) => data.fias_level! >= from && data.fias_level! <= to)
    .map((one) => ({ unrestricted_value: one.value, ...one, value: one.value.split(', ').at(-1)! }))
}
