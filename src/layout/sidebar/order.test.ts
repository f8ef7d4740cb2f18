/*
 * Checks on a menu of four entries how they are named for saving and how a saved order is applied
 * to them.
 */
import { expect, test } from '@playwright/test'
import { inOrder, savedName } from './order.ts'

/**
 * Two entries share a key and one has none, so these three can only be told apart by link.
 */
const entries = [
  { key: 'dashboard', link: 'dashboard' },
  { key: 'all', link: 'laboratory' },
  { key: 'all', link: 'registers' },
  { key: '', link: 'maintenance' },
]
const links = (names: string[]) => inOrder(entries, names).map(({ link }) => link)

test('an entry is saved under its access key, or under its link where the key does not tell it apart', () => {
  expect(entries.map((entry) => savedName(entry, entries))).toEqual([
    'dashboard',
    'laboratory',
    'registers',
    'maintenance',
  ])
})

test('a saved order places what it names and leaves the rest below', () => {
  expect(links(['maintenance', 'gone', 'registers'])).toEqual([
    'maintenance',
    'registers',
    'dashboard',
    'laboratory',
  ])
  // The second 'registers' wins: the entry leaves its first place and is added again after
  // 'dashboard'.
  expect(links(['registers', 'dashboard', 'registers']).slice(0, 2)).toEqual(['dashboard', 'registers'])
  expect(links([])).toEqual(entries.map(({ link }) => link))
})
