/*
 * Checks how `buildMenu` merges sections that share a parent and sorts their items.
 */
import { expect, test } from '@playwright/test'
import { buildMenu } from './menu.ts'

test('sections with one parent become one, and their items stand by name', () => {
  const menu = buildMenu([
    {
      parent: 'laboratory',
      name: 'Лаборатория',
      ico: 'fas fa-flask',
      ac: 'laboratory',
      children: [
        { name: 'Заявки', url: 'list' },
        { name: 'Задания', url: 'tasks' },
      ],
    },
    { parent: 'registers', children: [] },
    { parent: 'laboratory', name: 'Другая', ac: 'all', children: [{ name: 'Протоколы', url: 'protocols' }] },
    { parent: 'registers', name: 'Журналы' },
  ])

  // The first name stays, so 'Другая' is dropped, but a later access key wins: 'laboratory'
  // becomes 'all'. 'Журналы' fills the name that the first `registers` section lacked.
  expect(menu.map(({ name, ac }) => [name, ac])).toEqual([
    ['Главная панель', 'dashboard'],
    ['Лаборатория', 'all'],
    ['Журналы', undefined],
  ])
  // 'Задания' precedes 'Заявки' because 'д' sorts before 'я'.
  expect(menu[1]?.children.map(({ name }) => name)).toEqual(['Задания', 'Заявки', 'Протоколы'])
})
