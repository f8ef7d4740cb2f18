export const directoryPath = 'system/kladr'
export const directoryPage = '#/system/kladr'

/** An entry of the directory; its further fields are named as the suggestion service names them. */
export type Address = {
  id: number
  /** The address: as the list has it, with its postal code, and from the street on. */
  full?: string
  full_address?: string
  full_address_street?: string
  /** The address of a building site as free text, and whether the entry has one. */
  uni_address?: string | null
  uni_address_h?: number
  postal_code?: string
  country?: string
  federal_district?: string
  region_with_type?: string
  area_with_type?: string
  city_with_type?: string
  city_district_with_type?: string
  settlement_with_type?: string
  /** Codes of the territory in the state's statistics. */
  okato?: string
  oktmo?: string
  /** Against the Moscow ring road, and the kilometres beyond it. */
  beltway_hint?: string | null
  beltway_distance?: string | number | null
  geo_lat?: string | number | null
  geo_lon?: string | number | null
}

export function beltway({ beltway_hint, beltway_distance }: Partial<Address>): string {
  if (beltway_hint === 'IN_MKAD') return 'В пределах МКАД'
  if (beltway_hint !== 'OUT_MKAD') return ''
  return Number(beltway_distance) ? `За МКАДом (${beltway_distance} км.)` : 'За МКАДом'
}

export function coordinates({ geo_lat, geo_lon }: Partial<Address>): { x: number; y: number } | undefined {
  const [x, y] = [Number(geo_lat), Number(geo_lon)]
  return x && y ? { x, y } : undefined
}

/** The suggestion service's record of an address. */
export type AddressData = Record<string, string | null | undefined>

export type AddressPart = 'region' | 'city' | 'street' | 'house'

/** What a picked address puts into the inputs of its parts; an empty text leaves its input as it is. */
export const typedParts = (data: AddressData): Record<AddressPart, string> => ({
  region: data.region_with_type ?? '',
  city: data.settlement_with_type || data.area_with_type || data.city_with_type || '',
  street: data.street_with_type ?? '',
  house: data.house_type
    ? [data.house_type, data.house, data.block_type, data.block].join(' ').trimEnd()
    : '',
})

const placeIds: Record<AddressPart, string[]> = {
  region: ['area_fias_id', 'region_fias_id'],
  city: ['settlement_fias_id', 'city_fias_id'],
  street: ['street_fias_id'],
  house: [],
}

/** A part of a picked address, as the service takes it to limit a search. */
export function placeOf(part: AddressPart, data: AddressData): Record<string, string> | undefined {
  const name = placeIds[part].find((id) => data[id])
  return name ? { [name]: data[name]! } : undefined
}
