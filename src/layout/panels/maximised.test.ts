/*
 * Checks the three outcomes of `columnHeight`.
 */
import { expect, test } from '@playwright/test'
import { columnHeight } from './maximised.ts'

test('a panel that fills the screen has the window, or the page, or its own content for its height', () => {
  const low = { window: 800, header: 40, content: 300, page: 1200 }
  expect(columnHeight(low)).toBe(798)
  // 40 + 900 + 100 = 1040 no longer fits into 798, so the larger of 1040 and the page's height
  // counts.
  expect(columnHeight({ ...low, content: 900 })).toBe(1200)
  expect(columnHeight({ ...low, content: 900, page: 1000 })).toBe(1040)
})
