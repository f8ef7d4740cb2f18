import { entity, text } from '#server/authoring.ts'
import { fullAddress, postalAddress, streetAddress } from '#server/samples/houses.ts'
import { sampleAddresses } from './samples.ts'

/** The fields are named as the address service names them. */
export const addresses = entity({
  path: 'system/kladr',
  actions: { list: 'rows', info: 'res' },
  engineerMay: ['read'],
  fields: {
    postal_code: text(),
    country: text(),
    country_iso_code: text(),
    federal_district: text(),
    region_with_type: text(),
    area_with_type: text(),
    city_with_type: text(),
    city_district_with_type: text(),
    settlement_with_type: text(),
    street_with_type: text(),
    house: text(),
    block: text(),
    okato: text(),
    oktmo: text(),
    beltway_hint: text(), // against the Moscow ring road: IN_MKAD or OUT_MKAD
    beltway_distance: text(), // kilometres beyond it
    geo_lat: text(),
    geo_lon: text(),
    qc_house: text(), // 2 when the federal register has the house, 10 when not
    uni_address: text(), // the address of a building site, as free text
  },
  caption: streetAddress,
  entry: ({ city_with_type, city_district_with_type }) => ({
    hint: [city_with_type, city_district_with_type].filter(Boolean).join(', '),
  }),
  joins: (address) => ({
    full: fullAddress(address),
    full_address: postalAddress(address),
    full_address_street: streetAddress(address),
    uni_address_h: address.uni_address ? 1 : 0,
  }),
  samples: sampleAddresses,
})
