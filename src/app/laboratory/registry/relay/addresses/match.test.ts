/*
 * Checks what would be sent to our server for an address, from matching its parts to encoding the
 * form fields. The register is replaced by a small table in memory, so a case depends only on its
 * address parts. Each case runs through `matchAddress`, `savedFields` and `urlEncoded` in turn,
 * and the resulting field names are shortened before they are compared.
 */
import { expect, test } from '@playwright/test'
import { urlEncoded } from '#lib/server/fields.ts'
import { type AddressParts, type AddressRegister, matchAddress, savedFields } from './match.ts'

/** Level and parent → the objects there. */
const objects: Record<string, (string | number)[]> = {
  '1': [77, 'region'],
  '7 77': ['arbat'],
  '3 region': ['district'],
  '4 region': ['town'],
  '4 district': ['small town'],
  '6 town': ['village'],
  '7 town': ['main'],
  '7 small town': ['side'],
  '7 village': ['lane'],
}

const register: AddressRegister = {
  russia: async () => ({ id: 643 }),
  // Level 1 has no parent, so its key is trimmed to `1`; streets under 77 are found by `7 77`. A
  // key that is not in the table gives an empty list, as for a place without such objects.
  objects: async (level, parent) => (objects[`${level} ${parent ?? ''}`.trim()] ?? []).map((id) => ({ id })),
  // A street has one house, named after it: `main` has `main 1`.
  houses: async (street) => [{ id: `${street} 1` }],
}

/**
 * The address is in Russia and in `region` unless the case overrides it. The house follows from
 * the street, so a case names a house only when it should not be found.
 */
const at = (city: AddressParts['city'], street?: string, house = `${street} 1`): AddressParts => ({
  city: { country_iso_code: 'RU', region_fias_id: 'region', ...city },
  street: { street_fias_id: street },
  house: { house_fias_id: house },
})

/**
 * The empty city and district are expected on purpose: they are `null` in the result and are sent
 * as empty values, while a level that was not found is not sent at all. The subject is the number
 * 77 in the table and a string in the cases, which also checks that ids are compared as text.
 */
const capital = { actual: '1', city: '', district: '', house: 'arbat 1', street: 'arbat', subject: '77' }
const town = { city: 'town', subject: 'region' }

/**
 * `undefined` stands for an address of which nothing is saved. In the other cases the search stops
 * at the first level it can't find, so an unknown city also leaves out the street `main`.
 */
const cases: [name: string, parts: AddressParts, saved: object | undefined][] = [
  ['abroad', at({ country_iso_code: 'BY', city_fias_id: 'town' }, 'main'), undefined],
  ['an unknown subject', at({ region_fias_id: 'other' }, 'main'), undefined],
  ['a city that is its subject', at({ region_fias_id: '77', city_fias_id: '77' }, 'arbat'), capital],
  ['no city', at({ region_fias_id: '77', area_fias_id: 'district' }, 'arbat'), capital],
  ['a town', at({ city_fias_id: 'town' }, 'main'), { ...town, actual: '1', street: 'main', house: 'main 1' }],
  ['an unknown house', at({ city_fias_id: 'town' }, 'main', 'new'), { ...town, actual: '0', street: 'main' }],
  ['no street', at({ city_fias_id: 'town' }), { ...town, actual: '0' }],
  ['an unknown city', at({ city_fias_id: 'other' }, 'main'), { actual: '0', subject: 'region' }],
  [
    'an unknown district',
    at({ area_fias_id: 'other', city_fias_id: 'town' }),
    { actual: '0', subject: 'region' },
  ],
  [
    'a town of a district',
    at({ area_fias_id: 'district', city_fias_id: 'small town' }, 'side'),
    {
      actual: '1',
      subject: 'region',
      district: 'district',
      city: 'small town',
      street: 'side',
      house: 'side 1',
    },
  ],
  [
    'a settlement of a town',
    at({ city_fias_id: 'town', settlement_fias_id: 'village' }, 'lane'),
    { ...town, actual: '1', locality: 'village', street: 'lane', house: 'lane 1' },
  ],
]

for (const [name, parts, saved] of cases)
  test(`what is saved for ${name}`, async () => {
    const found = await matchAddress(parts, register)
    const sent = found && [...urlEncoded(savedFields(found))]
    // Turns `id_city[id]` into `city`, and leaves `actual` as it is.
    const short = sent?.map(([field, value]) => [field.replace(/^id_|\[id\]$/g, ''), value])
    expect(short && Object.fromEntries(short)).toEqual(saved && { code_oksm: '643', ...saved })
  })
