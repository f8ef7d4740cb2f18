/*
 * Runs `Saving` against an in-memory server, to check crossing saves, saves without an answer and
 * failed looks. `own` is the page's text and `stored` the server's; a test writes `stored`
 * directly to play the other page or a late arrival. Timers are recorded by their length and run
 * only when a test calls `look`.
 */
import { mock } from 'node:test'
import { expect, test } from '@playwright/test'
import { Saving } from './saving.ts'

const [soon, again, later] = [3000, 10_000, 30_000]

/** A page that takes what it doesn't know from the server, and whose looks come when the test says so. */
function openPage() {
  const looks = new Map<number, () => unknown>()
  const page = {
    own: 'first',
    stored: 'first',
    isAnswered: true,
    isRead: true,
    state: () => saving.state,
    async save(text: string) {
      page.own = text
      // Swallowed, so that a test can go on after a save without an answer.
      await saving.savedata().catch(() => {})
    },
    look: (wait: number) => looks.get(wait)?.(),
  }
  const saving = new Saving(
    {
      text: () => page.own,
      async send(text) {
        if (!page.isAnswered) throw new Error('no answer')
        page.stored = text
      },
      isShared: () => true,
      async catchUp(known, overtaken) {
        if (!page.isRead) throw new Error('no answer')
        // Only a text that is neither known nor overtaken replaces the page's: 'theirs' does, an
        // old 'first' listed there doesn't.
        if (![...known, ...overtaken].includes(page.stored)) page.own = page.stored
        return page.stored
      },
      savesByItself: () => true,
      changed() {},
      failed() {},
      mayPass: () => true,
    },
    {
      after(wait, act) {
        looks.set(wait, act)
        return () => looks.delete(wait)
      },
    },
  )
  return page
}

test('a save that has crossed another one is put right: what comes back again and again is meant', async () => {
  const page = openPage()
  for (const text of ['second', 'third']) await page.save(text)
  // Three times the returning 'first' is overwritten with 'third'; the fourth time the page
  // accepts it.
  for (const own of ['third', 'third', 'third', 'first']) {
    page.stored = 'first'
    await page.look(soon)
    expect(page).toMatchObject({ own, stored: own })
  }
})

test('a save that has crossed another one is put right however late that can be seen', async () => {
  mock.timers.enable({ apis: ['Date'] })
  try {
    for (const isSlow of [false, true]) {
      const page = openPage()
      await page.save('second')
      // A slow one arrives after the first look.
      if (isSlow) await page.look(soon)
      // Unless slow, the undoing is there at the first look, which can't read it; a slow one comes
      // after that look.
      Object.assign(page, { stored: 'first', isRead: isSlow })
      if (!isSlow) await page.look(soon)
      mock.timers.tick(later)
      page.isRead = true
      await page.save('second')
      expect(page).toMatchObject({ own: 'second', stored: 'second' })
    }
  } finally {
    mock.timers.reset()
  }
})

test('a save without an answer takes nothing back, however late it arrives', async () => {
  for (const now of ['third', 'first']) {
    const page = openPage()
    page.isAnswered = false
    await page.save('second')
    page.isAnswered = true
    await page.save(now)
    await page.look(soon)
    // The unanswered save lands now, behind a newer one, and must not win.
    page.stored = 'second'
    await page.look(later)
    expect(page).toMatchObject({ own: now, stored: now })
  }
})

test('a look without an answer is no failed save, and is made again', async () => {
  const page = openPage()
  await page.save('second')
  page.stored = 'theirs'
  page.isRead = false
  for (const wait of [soon, again]) await page.look(wait)
  // A step asks for one, too.
  await page.save('second')
  expect(page).toMatchObject({ own: 'second' })
  expect(page.state()).toBe('done')
  page.isRead = true
  await page.look(again)
  expect(page).toMatchObject({ own: 'theirs' })
})
