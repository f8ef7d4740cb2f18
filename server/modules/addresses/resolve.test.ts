/*
 * Checks how typed addresses are split, including a postcode that is dropped, a street name with a
 * number in it, and texts without a city or house number.
 */
import { expect, test } from '@playwright/test'
import { partsOfText } from './resolve.ts'

test('a typed address is read into its parts', () => {
  for (const [text, city_with_type, street_with_type, house, block] of [
    ['141407, г. Химки, ул. Молодёжная, д. 5, корп. 2', 'г Химки', 'ул Молодёжная', '5', '2'],
    ['г Москва, ул 8 Марта, д 12а', 'г Москва', 'ул 8 Марта', '12а', ''],
    ['Лесная 7/1', '', 'Лесная', '7/1', ''],
    ['Стройплощадка', '', 'Стройплощадка', '', ''],
  ] as const)
    expect(partsOfText(text)).toMatchObject({ city_with_type, street_with_type, house, block })
})
