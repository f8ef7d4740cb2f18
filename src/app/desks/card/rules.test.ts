/*
 * Checks the card's rules as plain functions, without opening a page: which groups of fields
 * appear for given values, and the text of a request. Whole strings are compared, so the order of
 * groups and lines counts too.
 */
import { expect, test } from '@playwright/test'
import { dependentParts, requestText } from './rules.ts'

test('the card shows its groups by what its fields hold', () => {
  const cases: [values: object, shown: string][] = [
    [{ typecomplaint: '3', mechanic: '0', isOut: true }, 'isOtherMechanic'],
    [{ typecomplaint: '1', mechanic: '', isOut: false }, 'isStuck isOtherMechanic'],
    [
      { typecomplaint: '1', mechanic: '7', isOut: true, isClose: true },
      'isStuck isFree isNotOtherMechanic isClosedRequest',
    ],
  ]
  for (const [values, shown] of cases) {
    // The names come in the key order of `dependentParts`; moving a key there changes the expected
    // strings.
    const groups = Object.entries(dependentParts({ ...values })).filter(([, isShown]) => isShown)
    expect(groups.map(([name]) => name).join(' ')).toBe(shown)
  }
})

test('the text of a request has a line for all that the card shows', () => {
  const request = { id: 15, num: 120, address: 'ул Лесная, д 1', complaint: 'Шум' }
  // An empty `lift` still gets its line, as only undefined leaves it out.
  expect(requestText({ ...request, lift: '' })).toBe(
    '№120 (ID: 15)\nАдрес: ул Лесная, д 1 \nЛифт: \nЗаявка: Шум',
  )
  expect(requestText({ ...request, flat: '5', cod: '5К1', office: 'ул Лесная, д 9', caller: 'Житель' })).toBe(
    '№120 (ID: 15)\nАдрес: ул Лесная, д 1, кв. 5\nКод: 5К1 \nОДС: ул Лесная, д 9\nЗаявитель: Житель\nЗаявка: Шум',
  )
})
