/*
 * Checks manufacturerOf with a firm that has all its names and address data, and with one that
 * lacks some.
 */
import { expect, test } from '@playwright/test'
import { manufacturerOf } from './party.ts'

test('a picked firm gives its names and its address, as far as it has them', () => {
  const name = { short: 'ЩЛЗ', short_with_opf: 'АО "ЩЛЗ"', full_with_opf: 'АКЦИОНЕРНОЕ ОБЩЕСТВО "ЩЛЗ"' }
  const address = { value: 'г Москва, ул Мира, д 6', data: { country: 'Россия', postal_code: '108851' } }
  expect(manufacturerOf({ name, address, opf: { full: 'Акционерное общество' } })).toMatchObject({
    fname: 'Акционерное общество "ЩЛЗ"',
    faddress: 'Россия, 108851, г. Москва, ул. Мира, д. 6',
  })
  // Without address.data both address fields drop out, and the null short_with_opf ends the names
  // after intname, so even the full name that is present goes unused.
  const incomplete = {
    inn: '1',
    ogrn: '2',
    name: { ...name, short_with_opf: null },
    address: { value: 'г Омск' },
  }
  expect(manufacturerOf(incomplete)).toEqual({ inn: '1', ogrn: '2', intname: 'ЩЛЗ' })
})
