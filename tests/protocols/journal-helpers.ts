/*
 * Steps shared by the journal's tests: opening the list, choosing presets and menu items, ticking
 * rows, reading message dialogs and catching downloads. `tickFirst` joins several of them and
 * returns the ids that tests compare with later requests. Waits for a response or a download are
 * set up before the click that causes them, as a quick answer could otherwise be missed.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { expect, type SampleUser, signIn } from '../korvim.ts'
import { button, dialog, question, row } from '../locators.ts'

export const journal = '/laboratory/protocols'

/**
 * Where several open menus hold an item of the same name, the last in the page is taken.
 */
export const item = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true }).last()

export async function fromMenu(page: Page, menu: string, name: string) {
  await page.locator('.list button', { hasText: menu }).click()
  await item(page, name).click()
}

export const shownRows = (page: Page) => expect(page.locator('[data-rows=shown]')).toBeVisible()

export async function showPreset(page: Page, name: string) {
  // The caller must let an earlier list request finish first, or its response could be taken for
  // the preset's.
  const listed = page.waitForResponse('**/protocols/list')
  await fromMenu(page, 'Показывать', name)
  const { rows } = await (await listed).json()
  // Waits until the grid shows the new rows, so that a following `tick` does not hit the old ones.
  // The preset has to give at least one row, since `rows[0]` is read.
  await expect(row(page, 0)).toHaveAttribute('row-id', rows[0].id)
}

/** Opens the journal with a preset, ticks its first rows and gives their ids. */
export async function tickFirst(page: Page, count: number, preset: string, who: SampleUser = 'admin') {
  await signIn(page, who, journal)
  // Lets the first list arrive before `showPreset` starts listening for the next one.
  await shownRows(page)
  await showPreset(page, preset)
  return tick(page, count)
}

export async function tick(page: Page, count: number) {
  const ids: string[] = []
  for (let place = 0; place < count; place++) {
    // Rows are addressed by place, from 0, and the ids come back in the same order, so `ids[0]` is
    // the top row.
    await row(page, place).getByRole('checkbox').check()
    ids.push((await row(page, place).getAttribute('row-id'))!)
  }
  return ids
}

export async function told(page: Page, text: string | RegExp) {
  await expect(question(page)).toContainText(text)
  // Closes the message too, so the next step is not blocked by it and a second call needs a new
  // message.
  await button(question(page), 'ОК').click()
}

export async function downloaded(page: Page, start: () => Promise<unknown>) {
  const [download] = await Promise.all([page.waitForEvent('download'), start()])
  // path() waits for the download to end, so the bytes are complete.
  return { name: download.suggestedFilename(), bytes: await readFile(await download.path()) }
}

/** Answers the request to a path after the first `passed` ones. */
export async function answerLater(
  page: Page,
  path: string,
  passed: number,
  reply: { status?: number; json: object },
) {
  // Each call has its own count, starting at 0. With `passed` 1 the first request falls through,
  // the second gets the reply, and the third falls through again.
  let count = 0
  await page.route(
    ({ pathname }) => pathname.endsWith(path),
    (request) => (count++ === passed ? request.fulfill(reply) : request.fallback()),
  )
}

/** Signs everything in the open signing dialog with the first certificate. */
export async function startRun(page: Page) {
  await button(dialog(page), 'Выбрать все').click()
  await page.getByLabel('Подтверждаю').check()
  await button(dialog(page), 'Подписать').click()
  // The choice of certificate comes after the button, so it is the last click.
  await page.locator('.certificate-choice').first().click()
}
