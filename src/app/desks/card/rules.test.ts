import { expect, test } from '@playwright/test'
import { dependentParts, missingTimes, requestText } from './rules.ts'

test('the card shows its groups and starts their times by what its fields hold', () => {
  const cases: [values: object, shown: string, times: string[]][] = [
    [{ typecomplaint: '3', mechanic: '0', isOut: true }, 'isOtherMechanic', []],
    [{ typecomplaint: '1', mechanic: '', isOut: false }, 'isStuck isOtherMechanic', []],
    [{ typecomplaint: '1', mechanic: '7', isOut: true }, 'isStuck isFree isNotOtherMechanic', ['outtime']],
    [
      {
        typecomplaint: '1',
        mechanic: '7',
        isOut: true,
        outtime: '2024-03-05T10:15',
        isClose: true,
        enddat: '',
      },
      'isStuck isFree isNotOtherMechanic isClosedRequest',
      ['enddat'],
    ],
  ]
  for (const [values, shown, times] of cases) {
    const groups = Object.entries(dependentParts({ ...values })).filter(([, isShown]) => isShown)
    expect([groups.map(([name]) => name).join(' '), missingTimes({ ...values })]).toEqual([shown, times])
  }
})

test('the text of a request has a line for all that the card shows', () => {
  const request = { id: 15, num: 120, address: 'ул Лесная, д 1', complaint: 'Шум' }
  expect(requestText({ ...request, lift: '' })).toBe(
    '№120 (ID: 15)\nАдрес: ул Лесная, д 1 \nЛифт: \nЗаявка: Шум',
  )
  expect(requestText({ ...request, flat: '5', cod: '5К1', office: 'ул Лесная, д 9', caller: 'Житель' })).toBe(
    '№120 (ID: 15)\nАдрес: ул Лесная, д 1, кв. 5\nКод: 5К1 \nОДС: ул Лесная, д 9\nЗаявитель: Житель\nЗаявка: Шум',
  )
})
