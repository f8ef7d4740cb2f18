export const directoryPath = 'system/kladr'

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
