/*
 * Checks that `DaDataAdd` replaces only words standing alone: `дом` stays although it begins with
 * `д`, and null or a number comes back unchanged.
 */
import { expect, test } from '@playwright/test'
import { DaDataAdd } from './address-text.ts'

test('an address gets the system’s abbreviations, whole words only', () => {
  const cases: [from: unknown, to: unknown][] = [
    ['г Город, ул Лесная, д 1 к 2 стр 3', 'г. Город, ул. Лесная, д. 1, корп. 2, стр. 3'],
    ['пр-кт Мира, д 5, помещ 7', 'пр-кт. Мира, д. 5, пом. 7'],
    ['дом к дому', 'дом, корп. дому'],
    [null, null],
    [17, 17],
  ]
  for (const [from, to] of cases) expect(DaDataAdd(from)).toBe(to)
})
