/*
 * Checks the colours on both sides of each limit: 31, 30, 10 and 9 free of 100 mean 69, 70, 90 and
 * 91 percent used.
 */
import { expect, test } from '@playwright/test'
import { diskUse } from './disk-space.ts'

test('the bar is orange from 70 to 90 percent', () => {
  const colors = [31, 30, 10, 9].map((free) => diskUse(free, 100).color)
  expect(colors).toEqual(['bg-success', 'bg-warning', 'bg-warning', 'bg-danger'])
})
